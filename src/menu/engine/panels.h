#pragma once

#include <span>
#include <string>
#include <string_view>

#include "party/lists.h"
#include "state/engine_input.h"

namespace seirinki {

// What the engine's menus are put together from. It looks as on the screens of the main menu.

namespace menu_colour {
inline constexpr int white = 0xffffff, gold = 0xffe6a0;
}

/// The name of the menu, and what it is for.
void draw_menu_head(GameLib& app, std::string_view title, std::string_view purpose);

/// Tabs at the left edge. The result is the one that a finger has chosen in this frame, or -1.
void draw_menu_tabs(GameLib& app, std::span<const std::string> names, int open, bool has_cursor);
int tapped_tab(const GameLib& app, int count);

/// A thing in a list or in a slot.
struct ThingRow {
    int icon = -1;
    std::string name;
    std::string_view mark{};  ///< a word on a small plate
    int mark_colour = 0;
    std::string_view caption{};
    int value = -1;
    bool locked = false, pale = false;
};
ThingRow row_of(const GameLib& app, const HaveItem& thing);
void draw_thing(GameLib& app, const Box& place, const ThingRow& row, bool lit);

/// With the cursor on it or without.
void draw_menu_window(GameLib& app, const Box& place, bool lit = false);
/// What a thing does and what people say of it; `remark` stands above its price.
void draw_explanation(GameLib& app, const Box& place, int item, std::string_view remark);

/// Buttons at the lower edge that have a key of their own.
enum class KeyedButton { west, north };
int key_of_button(KeyedButton button);
void draw_menu_button(GameLib& app, KeyedButton button, int x, std::string_view text, bool usable);
bool chose(const GameLib& app, KeyedButton button);

/// A text at a size, in a colour; the second ends at x.
void write_text(GameLib& app, std::string_view text, int x, int y, int size, int colour,
                int style = 0);
void write_right(GameLib& app, std::string_view text, int x, int y, int size, int colour);

}  // namespace seirinki
