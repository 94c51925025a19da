#pragma once

#include "state/engine_input.h"

namespace seirinki {
struct GameLib;

// Up to three areas of the screen can be dragged and flicked; `drag_id` is 0, 1 or 2. In every
// frame, a screen declares its area with `drag_area_set` and queries it with `drag_ctrl`. An area
// that wasn't queried is removed at the end of the frame.

/// What a finger did to a drag area.
struct DragResult {
    enum Kind { nothing, dragging, flick, tap, direction_key } kind = nothing;
    int strength = 0;    ///< strength of a flick, 0 to 3
    int dx = 0, dy = 0;  ///< distance of the finger from the start of the drag
    int cell = -1;       ///< the tapped cell, or -1
    Point position;      ///< position of the finger, relative to the area's top left corner
};

/// Declares the area in which a drag may begin (`start_area`) and the area in which it may continue
/// (`drag_area`).
void drag_area_set(GameLib& app, int drag_id, Box start_area, Box drag_area,
                   const DragGrid& grid = {});

/// Whether the list in this area is being dragged, is gliding, or hasn't yet stopped on a whole
/// row.
bool drag_button_stat_chk(const GameLib& app, int drag_id);

/// Returns what a finger does to the area in this frame. A drag begins once the finger has moved
/// `dist` pixels. If `flick_on` is set, a drag of less than `flick_time` frames is a flick.
DragResult drag_ctrl(GameLib& app, int drag_id, bool flick_on, int flick_time, int dist);
/// Sets up a list in a drag area. `width` and `height` are the size of a cell. The list shows
/// `rows` rows of `columns` cells, starting with item `first`.
void drag_button_init(GameLib& app, int drag_id, bool vertical, int width, int height, int items,
                      int rows, int columns, int first);
/// Scrolls the list with the finger and the mouse wheel, lets it glide and stop on a whole row, and
/// keeps the cursor `list_idx` within the visible items. Returns the tapped cell, counted from the
/// first visible item, or -1.
int drag_button_ctrl(GameLib& app, int drag_id, int& list_start, int& list_idx, bool flick_on,
                     int dist);
/// While the list is moving, shifts the position (`x`, `y`) at which to draw it, stores its first
/// visible item in `list_start` and returns true. Otherwise changes nothing and returns false.
bool drag_button_draw_ctrl(const GameLib& app, int drag_id, int& x, int& y, int& list_start);

// Call `drag_area_reset` before drawing a frame and `drag_area_clr` after it. The first marks all
// areas as not queried, the second removes the areas that still have this mark.
void drag_area_reset(GameLib& app);
void drag_area_clr(GameLib& app);

}  // namespace seirinki
