#pragma once

namespace seirinki {
struct GameLib;

// The night sky behind menus. Two counters fade it: from 8 to 0 while it comes, from -8 to 0 while
// it goes.

/// Opacity in percent for a counter; 100 at rest.
int menu_ground_alpha(int time);

/// Draws it over the game, with the ground of lists or without.
void draw_menu_back(GameLib& app, int alpha, bool with_list_ground = true);

/// The ice behind the thaw room. Its pictures are there only while the room is open.
void draw_ice_back(GameLib& app);
void forget_ice_back(GameLib& app);

/// A step of `menuFadeTime` and `menuFadeTime2`, which fade the ground of screens that open right
/// over the field. Whether they still run.
bool menu_fade_update(GameLib& app);

}  // namespace seirinki
