#pragma once

#include "state/cell.h"

namespace seirinki {
struct GameLib;
struct Dot;

// One view shows the map, or two side by side; each follows somebody. A frame takes a view's values
// as the current ones (`scr_x` and so on, in dots), scrolls and draws, and puts them back.

void v2_scr_push(GameLib& app, int view);
void v2_scr_pop(GameLib& app, int view);

/// One view over the whole screen follows somebody, or two halves follow two.
void show_views(GameLib& app, int first, int second = -1);
/// The same on entering a map.
void set_up_views(GameLib& app);

/// The screen has become wider or narrower: what was in the middle of a view stays there, or at its
/// edge where the map ends.
void fit_views(GameLib& app);

/// Where the current view wants to go: after whoever it follows, at (xpos, ypos), or where a script
/// has sent it. On a map that wraps around, the player is moved over to the other side in time.
void gctrl_scroll_map(GameLib& app, int xpos, int ypos, int width, int height);
/// Where the current view shows a cell in its middle, within the edges of the area.
Dot view_around(const GameLib& app, Dot cell);
/// Moves the current view towards that, a walking step at most.
void glide_to_target(GameLib& app);

/// The view that follows `num` jumps to where they are.
void gctrl_char_view_change(GameLib& app, int num);
/// Somebody was put elsewhere in the same room: a view that follows them comes after within a
/// moment.
void glide_after(GameLib& app, int num, Dot from);
/// The first view that shows somebody, or -1. Nobody calls it yet.
int gctrl_v2_chr_view_idx_area_get(const GameLib& app, int num);

/// The view stays within the scroll area around a place.
void gctrl_map_stop_set(GameLib& app, int x, int y);
/// Number of the scroll area at a place; none is 0, for the second -1.
int map_stop_area_chk(const GameLib& app, int x, int y);
int map_stop_area_chk2(const GameLib& app, int x, int y);
/// The one that the current view shows.
int GetMapStopAreaView(const GameLib& app);

/// The world map is seen from further away, a small room from nearer.
float GetMapCameraZoom(const GameLib& app);

/// Two fingers on the map bring it nearer or move it away.
void follow_pinch(GameLib& app);
/// Goes back to how far away the map is usually seen. False when it is so already.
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
