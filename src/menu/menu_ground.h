#pragma once

namespace seirinki {
struct GameLib;

// The night sky behind menus. A counter fades it: from 8 to 0 while the sky appears, from -8 to 0
// while it disappears. That is `menuFadeTime2` for menus right over the field, else
// `menuBackFadeTime`.

/// The opacity of the sky in percent for a value of that counter; 100 at rest.
int menu_ground_alpha(int time);

/// Draws the sky over the game, with the panel behind lists or without it.
void draw_menu_back(GameLib& app, int alpha, bool with_list_ground = true);

/// Draws the ice behind the thaw room. Its images are loaded when they are first drawn, and
/// `forget_ice_back` frees them when the room closes.
void draw_ice_back(GameLib& app);
void forget_ice_back(GameLib& app);

/// Moves two counters on by a frame: `menuFadeTime` for the panel of a menu right over the field,
/// `menuFadeTime2` for the sky behind it. False when both are at rest.
bool menu_fade_update(GameLib& app);

}  // namespace seirinki
