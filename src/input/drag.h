#pragma once

#include "state/engine_input.h"

namespace seirinki {
struct GameLib;

// Three places on the screen can be dragged and flicked. Whoever shows one declares it and asks it
// in every frame; a place that nobody asks is gone at the end of the frame.

/// What a finger did to a place.
struct DragAnswer {
    enum Kind { nothing, dragging, flick, tap, direction_key } kind = nothing;
    int strength = 0;    ///< of a flick, 0 to 3
    int dx = 0, dy = 0;  ///< the way from the anchor
    int cell = -1;       ///< the cell that was tapped
    Point place;         ///< of the finger, from the corner of the place
};

/// Declares where a drag may begin and where it may go on.
void drag_area_set(GameLib& app, int drag_id, Box begin, Box go_on, const DragGrid& grid = {});

/// Whether the list moves.
bool drag_button_stat_chk(const GameLib& app, int drag_id);

/// Asks a place. A finger drags once it has moved `dist` dots; a drag of less than `flick_time`
/// frames is a flick.
DragAnswer drag_ctrl(GameLib& app, int drag_id, bool flick_on, int flick_time, int dist);
/// A list in a place: `width` and `height` are a cell's, `rows` of `columns` cells are visible.
void drag_button_init(GameLib& app, int drag_id, bool vertical, int width, int height, int items,
                      int rows, int columns, int first);
/// Lets the list follow the finger and the wheel, glide and rest on a whole row, and keeps the
/// cursor `list_idx` among the visible items. Answers the tapped cell, counted from the first
/// visible item, or -1.
int drag_button_ctrl(GameLib& app, int drag_id, int& list_start, int& list_idx, bool flick_on,
                     int dist);
/// Moves the place at which a list is drawn, and its first item, along while it moves; else false.
bool drag_button_draw_ctrl(const GameLib& app, int drag_id, int& x, int& y, int& list_start);

// Steps of the frame.
void drag_area_reset(GameLib& app);
void drag_area_clr(GameLib& app);

}  // namespace seirinki
