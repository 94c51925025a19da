#pragma once

#include <span>
#include <string>
#include <string_view>

#include "party/inventory_lists.h"
#include "state/engine_input.h"

namespace seirinki {

// Building blocks of the engine's own menus. They look like the elements of the main menu's
// screens.

namespace menu_colour {
inline constexpr int white = 0xffffff, gold = 0xffe6a0;
}

/// Draws the title of a menu and a line about its purpose.
void draw_menu_head(GameLib& app, std::string_view title, std::string_view purpose);

/// Draws the tabs at the left edge. `tapped_tab` returns the tab that was tapped in this frame, or
/// -1.
void draw_menu_tabs(GameLib& app, std::span<const std::string> names, int open_tab,
                    bool has_cursor);
int tapped_tab(const GameLib& app, int count);

/// How an item is shown in a list or in an equipment slot.
struct MenuRow {
    static constexpr int kNoIcon = -1, kNoValue = -1;

    int icon = kNoIcon;
    std::string name;
    std::string_view label{};  ///< a word on a small label
    int label_colour = 0;
    std::string_view caption{};  ///< the name of the value
    int value = kNoValue;
    bool is_locked = false, is_dimmed = false;
};
MenuRow item_menu_row(const GameLib& app, const HaveItem& item);
void draw_menu_row(GameLib& app, const Box& area, const MenuRow& row, bool is_highlighted);

/// Draws a window. `is_highlighted` highlights the window that has the cursor.
void draw_menu_window(GameLib& app, const Box& area, bool is_highlighted = false);
/// Draws an item's description, flavour text and price. `remark` is shown above the price.
void draw_item_description(GameLib& app, const Box& area, int item, std::string_view remark);

/// Buttons at the bottom of a menu that can also be pressed with a key of their own.
enum class KeyedButton { west, north };
int key_of_button(KeyedButton button);
void draw_menu_button(GameLib& app, KeyedButton button, int x, std::string_view text,
                      bool is_usable);
bool is_button_pressed(const GameLib& app, KeyedButton button);

/// Draws a text with the given size and colour. `draw_text_right` puts the right end of the text at
/// `x`.
void draw_text(GameLib& app, std::string_view text, int x, int y, int size, int colour,
               int style = 0);
void draw_text_right(GameLib& app, std::string_view text, int x, int y, int size, int colour);

}  // namespace seirinki
