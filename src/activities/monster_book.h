#pragma once

#include <array>
#include <string>
#include <vector>

namespace seirinki {
struct GameLib;

// The monster book: where each monster lives, and what the player knows about it. A monster is
// added when the party first meets it in a battle.

/// A monster, or the heading of a habitat.
struct BookRow {
    int monster = 0;  ///< below 0 = heading
    std::string name;
    int element = 0;
    bool is_met = false;
    bool is_unread = false;  ///< the player hasn't read its page yet

    bool is_heading() const { return monster < 0; }
};
std::vector<BookRow> GetZukanList(const GameLib& app);
/// Whether the book shows the name of a habitat. It does once the habitat is unlocked and the party
/// has met a monster there. `heading` is the row of the habitat's heading.
bool IsZuaknMapNameDraw(const GameLib& app, int heading);
/// Returns the number of rows whose monster the party has met. A monster with two habitats counts
/// twice.
int GetZukanNum(const GameLib& app);
/// Marks a monster's page as new, or as read.
void SetZukanNewFlag(GameLib& app, int monster, bool is_new);

/// The values that a monster would have in a battle on the current difficulty.
struct BookPage {
    int hp = 0, exp = 0, gold = 0;
    std::array<int, 3> drops{};  ///< items, from common to rarest, -1 = none
    int image = -1, colour = 0;
    int traits = 0;  ///< bits from `enemy_trait`
};
BookPage book_page(GameLib& app, int monster);

}  // namespace seirinki
