#pragma once

namespace seirinki {
struct GameLib;

// The field under a menu: it stands still and is drawn until the menu covers it.

/// Runs an open menu for a frame: it fades in and out, and the back key leaves its screens one by
/// one.
void menu_ctrl(GameLib& app);
/// Called once the menu has closed. The field gets key presses again, but not the one that closed
/// the menu.
void return_to_field(GameLib& app);
/// Called when the player leaves the game in whatever way. Saves what was done in an open menu or
/// shop.
void keep_visit_of_menu(GameLib& app);
/// Draws the background of menus as far as it has faded in.
void draw_menu_ground(GameLib& app);

// Phases of a screen that opens right over the field and leads back to `bk_gamPha`.
int field_menu_set_up(GameLib& app);
int field_menu(GameLib& app);

}  // namespace seirinki
