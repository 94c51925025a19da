#pragma once

#include <array>
#include <string>
#include <vector>

namespace seirinki {
struct GameLib;

// The monster book: which monsters live where, and what is known of them. A monster is entered when
// the party first meets it in a battle.

/// A monster, or the heading of a habitat.
struct BookRow {
    int monster = 0;  ///< below 0 for a heading
    std::string name;
    int element = 0;
    bool met = false;
    bool fresh = false;  ///< its page hasn't been read yet

    bool heading() const { return monster < 0; }
};
std::vector<BookRow> GetZukanList(const GameLib& app);
/// Whether the book shows the name of a habitat: once it is open and a monster from there was met.
/// `heading` is the habitat's row.
bool IsZuaknMapNameDraw(const GameLib& app, int heading);
/// How many rows have a monster that was met; one that lives in two habitats counts twice.
int GetZukanNum(const GameLib& app);
/// Marks a monster's page as new, or as read.
void SetZukanNewFlag(GameLib& app, int monster, bool is_new);

/// The values that a monster would have in a battle on the present difficulty.
struct BookPage {
    int hp = 0, exp = 0, gold = 0;
    std::array<int, 3> drops{};  ///< items, -1 for none; the rarest last
    int image = -1, colour = 0;
    int traits = 0;  ///< `enemy_trait`
};
BookPage book_page(GameLib& app, int monster);

}  // namespace seirinki
