#pragma once

namespace seirinki {
struct GameLib;

// The night sky behind menus. A counter controls its fade: it runs from 8 to 0 while the sky
// appears, and from -8 to 0 while it disappears. The counter is `menuFadeTime2` for menus directly
// over the field, and `menuBackFadeTime` for all other menus.

/// Returns the opacity of the sky in percent for a value of its fade counter. 0 gives 100 %.
int menu_sky_alpha(int time);

/// Draws the sky over the game and, if `with_list_panel` is set, the panel behind lists.
void draw_menu_back(GameLib& app, int alpha, bool with_list_panel = true);

/// Draws the ice background of the thaw room (activities/thaw_room.h), and loads its images on
/// first use. `free_ice_background` frees them when the room closes.
void draw_ice_background(GameLib& app);
void free_ice_background(GameLib& app);

/// Advances one of two fade counters by a step: `menuFadeTime` for the panel of a menu directly
/// over the field, or `menuFadeTime2` for the sky behind it. Returns false if both have already
/// reached 0.
bool menu_fade_update(GameLib& app);

}  // namespace seirinki
