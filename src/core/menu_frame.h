#pragma once

namespace seirinki {
struct GameLib;

// The field under an open menu. It doesn't move, and is drawn until the menu covers it.

/// Runs an open menu for one frame: fades it in and out, and returns to the field once it has
/// closed.
void menu_ctrl(GameLib& app);
/// Called once the menu has closed. The field receives key presses again, except for the one that
/// closed the menu.
void return_to_field(GameLib& app);
/// Called whenever the player leaves the game. Saves what was done in an open menu or shop.
void autosave_in_menu(GameLib& app);
/// Draws the menu background, as far as it has faded in, and the open engine menu on it.
void draw_menu_with_background(GameLib& app);

// Phases of a screen that opens directly over the field and returns to `bk_gamPha`.
int open_field_menu(GameLib& app);
int run_field_menu(GameLib& app);

}  // namespace seirinki
