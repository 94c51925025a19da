#pragma once

#include "state/cell.h"

namespace seirinki {
struct GameLib;
struct Dot;

// The map is shown in one view, or in two side by side; each follows a character. To scroll and
// draw a view, `v2_scr_push` copies its values to the current ones (`scr_x` and so on, in dots),
// and `v2_scr_pop` copies them back.

void v2_scr_push(GameLib& app, int view);
void v2_scr_pop(GameLib& app, int view);

/// Shows one view over the whole screen that follows the character `first` or, with `second`, two
/// halves that follow one each.
void show_views(GameLib& app, int first, int second = -1);
/// Sets up the views on entering a map.
void set_up_views(GameLib& app);

/// Adapts the views to a new width of the screen. The middle of a view stays in the middle; a view
/// at the edge of the map stays at that edge.
void fit_views(GameLib& app);

/// Sets the target of the current view: the followed character at (xpos, ypos), or the place to
/// which a script has sent the view. On a map that wraps around, it also moves the player to the
/// other side before the edge comes into view.
void gctrl_scroll_map(GameLib& app, int xpos, int ypos, int width, int height);
/// The upper left corner that the current view needs to show a cell in its middle, as far as the
/// edges of the area allow.
Dot view_around(const GameLib& app, Dot cell);
/// Moves the current view towards its target, by a walking step at most unless it has to jump.
void glide_to_target(GameLib& app);

/// Makes the view follow the character `num` and jump there. If there are two views, this only
/// works for one that follows `num` already.
void gctrl_char_view_change(GameLib& app, int num);
/// Call it when a character was moved from `from` to another place in the same room: a view that
/// follows the character glides there within a moment.
void glide_after(GameLib& app, int num, Dot from);
/// The first view that shows a character, or -1. Nobody calls it yet.
int gctrl_v2_chr_view_idx_area_get(const GameLib& app, int num);

/// Keeps the current view within the scroll area around a place, in dots.
void gctrl_map_stop_set(GameLib& app, int x, int y);
/// Number of the scroll area at a place in dots. Outside of all areas the first function returns 0,
/// the second one -1.
int map_stop_area_chk(const GameLib& app, int x, int y);
int map_stop_area_chk2(const GameLib& app, int x, int y);
/// Number of the scroll area that the current view shows.
int GetMapStopAreaView(const GameLib& app);

/// The usual zoom at this place: below 1 on the world map, above 1 in a small room.
float GetMapCameraZoom(const GameLib& app);

/// Zooms the map in or out while two fingers pinch it.
void follow_pinch(GameLib& app);
/// Returns to the usual zoom within `time` frames. Returns false if the map has it already.
bool end_zoom(GameLib& app, int time);

/// Frames in which the party crosses a cell.
namespace pace {
inline constexpr int walks = 10, runs = 6, on_world_map = 12, flies = 10;
static_assert(
    kCell % walks == 0 && kCell % runs == 0 && kCell % on_world_map == 0 && kCell % flies == 0,
    "a frame moves whole dots: with 9 one would walk as with 10, and meet enemies sooner");
}  // namespace pace
/// Sets the party's pace by where and how it travels.
void CelMoveCntSet(GameLib& app);

}  // namespace seirinki
