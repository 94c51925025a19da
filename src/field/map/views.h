#pragma once

#include "state/cell_size.h"

namespace seirinki {
struct GameLib;
struct PixelPosition;

// The map is shown in one view, or in two side by side; each follows a character. To scroll and
// draw a view, `v2_scr_push` copies its values to the current ones (`scr_x` and so on, in pixels),
// and `v2_scr_pop` copies them back.

void v2_scr_push(GameLib& app, int view);
void v2_scr_pop(GameLib& app, int view);

/// Shows a single view that follows the character `first`. If `second` is given, splits the screen
/// into two views that follow one character each.
void show_views(GameLib& app, int first, int second = -1);
/// Sets up the views when the party enters a map.
void set_up_views(GameLib& app);

/// Adapts the views to a new screen width. Each view keeps its centre, except that a view at the
/// edge of the map stays at that edge.
void fit_views(GameLib& app);

/// Sets the target of the current view: the followed character at (xpos, ypos), or the position
/// that a script has set. On a map that wraps around, also moves the player to the opposite side
/// before the edge becomes visible.
void gctrl_scroll_map(GameLib& app, int xpos, int ypos, int width, int height);
/// Returns the upper left corner for the current view that centres it on a cell, as far as the
/// edges of the scroll area allow.
PixelPosition centred_view(const GameLib& app, PixelPosition cell);
/// Moves the current view towards its target, at most at the party's speed, unless a script moves
/// something or the view has to jump.
void glide_to_target(GameLib& app);

/// Makes the current view jump to its target in the next frame, instead of gliding there.
void jump_to_target(GameLib& app);
/// Makes the view follow the character `num` and jump to that character. If there are two views,
/// only a view that already follows `num` jumps.
void gctrl_char_view_change(GameLib& app, int num);
/// Call after moving a character from `from` to another place in the same room. A view that follows
/// the character then glides there quickly.
void glide_to_character(GameLib& app, int num, PixelPosition from);
/// The first view that shows a character, or -1. Not called yet.
int gctrl_v2_chr_view_idx_area_get(const GameLib& app, int num);

/// Keeps the current view within the scroll area around a place, in pixels.
void gctrl_map_stop_set(GameLib& app, int x, int y);
/// Return the number of the scroll area at a position in pixels. Outside all areas,
/// `map_stop_area_chk` returns 0 and `map_stop_area_chk2` returns -1.
int map_stop_area_chk(const GameLib& app, int x, int y);
int map_stop_area_chk2(const GameLib& app, int x, int y);
/// Returns the number of the scroll area that the current view shows.
int GetMapStopAreaView(const GameLib& app);

/// Returns the default zoom for the current position: below 1 on the world map, above 1 in a small
/// room.
float GetMapCameraZoom(const GameLib& app);

/// Zooms the map in or out while two fingers pinch it.
void apply_pinch_zoom(GameLib& app);
/// Changes back to the default zoom within `frames` frames. Returns false if the zoom is already
/// the default.
bool zoom_to_default(GameLib& app, int frames);

/// Number of frames that the party takes to cross a cell. The airship needs only half of `flying`,
/// because it moves two steps in each frame.
namespace frames_per_cell {
inline constexpr int walking = 10, running = 6, on_world_map = 12, flying = 10;
static_assert(
    kCellSize % walking == 0 && kCellSize % running == 0 && kCellSize % on_world_map == 0 &&
        kCellSize % flying == 0,
    "the party moves by whole pixels, so these numbers of frames must divide the size of a cell");
}  // namespace frames_per_cell
/// Sets the party's speed depending on the map and on how the party travels (walking, running or
/// flying).
void CelMoveCntSet(GameLib& app);

}  // namespace seirinki
