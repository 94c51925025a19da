#pragma once

#include "state/engine_input.h"

namespace seirinki {
struct GameLib;

// Three areas on the screen can be dragged and flicked; `drag_id` is 0, 1 or 2. The screen that
// shows one declares it with `drag_area_set` and queries it with `drag_ctrl` in every frame. An
// area that wasn't queried in a frame is removed at the end of it.

/// What a finger did to a drag area.
struct DragAnswer {
    enum Kind { nothing, dragging, flick, tap, direction_key } kind = nothing;
    int strength = 0;    ///< of a flick, 0 to 3
    int dx = 0, dy = 0;  ///< how far the finger is from where the drag began
    int cell = -1;       ///< the cell that was tapped
    Point place;         ///< of the finger, from the upper left corner of the area
};

/// Declares where a drag may begin and where it may go on.
void drag_area_set(GameLib& app, int drag_id, Box begin, Box go_on, const DragGrid& grid = {});

/// Whether the list in this area is dragged, glides, or hasn't come to rest on a whole row yet.
bool drag_button_stat_chk(const GameLib& app, int drag_id);

/// Returns what a finger does to the area in this frame. A finger drags once it has moved `dist`
/// dots; if `flick_on` is set, a drag of less than `flick_time` frames is a flick.
DragAnswer drag_ctrl(GameLib& app, int drag_id, bool flick_on, int flick_time, int dist);
/// Sets up a list in a drag area. `width` and `height` are the size of a cell; `rows` rows of
/// `columns` cells are visible, from item `first` on.
void drag_button_init(GameLib& app, int drag_id, bool vertical, int width, int height, int items,
                      int rows, int columns, int first);
/// Lets the list follow the finger and the wheel, glide and rest on a whole row, and keeps the
/// cursor `list_idx` among the visible items. Returns the tapped cell, counted from the first
/// visible item, or -1.
int drag_button_ctrl(GameLib& app, int drag_id, int& list_start, int& list_idx, bool flick_on,
                     int dist);
/// While the list moves, shifts the position (`x`, `y`) at which it is drawn, stores its first
/// visible item in `list_start` and returns true. Otherwise changes nothing and returns false.
bool drag_button_draw_ctrl(const GameLib& app, int drag_id, int& x, int& y, int& list_start);

// Called before and after a frame's drawing: the first marks all areas as not queried yet, the
// second removes those that still are.
void drag_area_reset(GameLib& app);
void drag_area_clr(GameLib& app);

}  // namespace seirinki
