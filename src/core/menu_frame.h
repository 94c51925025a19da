#pragma once

namespace seirinki {
struct GameLib;

// The field under a menu: it stands still and is drawn until the menu covers it.

/// A frame of an open menu: it fades in and out, and back leads out of its screens one by one.
void menu_ctrl(GameLib& app);
/// The menu is gone: the field hears keys again, but not the one that closed it.
void return_to_field(GameLib& app);
/// Whoever leaves the game from a menu or a shop, by whichever way, keeps what they did there.
void keep_visit_of_menu(GameLib& app);
/// Draws the ground behind menus as far as it has faded in.
void draw_menu_ground(GameLib& app);

// Phases of a screen that opens right over the field and leads back to `bk_gamPha`.
int field_menu_set_up(GameLib& app);
int field_menu(GameLib& app);

}  // namespace seirinki
