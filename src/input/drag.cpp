/*
 * Turns tracked touches into drags, flicks and taps, and scrolls lists with them. `drag_ctrl`
 * looks for a finger in an area: while there is one, `continue_drag` records its path, and once
 * there is none, `finish_drag` classifies that path and clears it. `drag_button_ctrl` hands the
 * outcome to `scroll_list`, which moves a list by changing its first item, a pixel offset from
 * that item, and its glide and snap speeds. An area has to be declared before it is queried, and
 * `drag_button_draw_ctrl` uses the state that the last `drag_button_ctrl` left behind.
 */
#include "input/drag.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdlib>

#include "input/keys.h"
#include "runtime/devices.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

// The first frame of a touch already counts as 1 and the limit is exclusive, so a list is flicked
// by a touch of at most 6 counted frames.
constexpr int kMaxFlickFrames = 7;
constexpr int kMinFlickDistance = 20;
/// In pixels per frame. Below this speed, a gliding list snaps to a row.
constexpr float kMinGlideSpeed = 5;
constexpr float kFriction = 0.4F;

Point finger_position(const TouchTracker& touches, int i) {
    return {touches.touch_pos_x[i], touches.touch_pos_y[i]};
}
Point touch_start(const TouchTracker& touches, int i) {
    return {touches.first_touch_pos_x[i], touches.first_touch_pos_y[i]};
}
Point touch_end(const TouchTracker& touches, int i) {
    return {touches.last_touch_pos_x[i], touches.last_touch_pos_y[i]};
}

/// Returns the finger that presses or drags this area, or -1 if there is none.
int dragging_finger(const TouchTracker& touches, const DragArea& area) {
    constexpr int kFingers = 3;
    for (int i = 0; i < kFingers; ++i) {
        // Once a finger is bound to the area, the others are ignored until `reset_drag` sets
        // `touch` back to -1.
        if (area.touch != -1 && area.touch != i) continue;
        if (!finger_position(touches, i).is_set() || touch_end(touches, i).is_set()) continue;
        // Compares the place where the touch began, not where the finger is now, so a finger that
        // slides in from outside doesn't start a drag.
        if (area.start_area.encloses(touch_start(touches, i))) return i;
        if (area.touch == i && area.drag_area.encloses(finger_position(touches, i))) return i;
    }
    return -1;
}

void reset_drag(DragArea& area) {
    area.start = area.end = {};
    area.touch = -1;
    area.is_dragging = false;
    area.time = 0;
}

int cell_at(const DragGrid& grid, Point position) {
    for (int i = 0; i < grid.cells; ++i) {
        // Without columns, all cells lie in one row. With 3 columns, cell 4 is in column 1 of row
        // 1. A position in a gap between cells hits none.
        const int column = grid.columns ? i % grid.columns : i;
        const int row = grid.columns ? i / grid.columns : 0;
        Box cell = grid.cell;
        cell.x += column * grid.pitch_x;
        cell.y += row * grid.pitch_y;
        if (cell.encloses(position)) return i;
    }
    return -1;
}

int flick_strength(int distance) {
    if (distance > 100) return 3;
    if (distance > 70) return 2;
    return distance > 30 ? 1 : 0;
}

// Classifies a finished touch from the path stored in `area`. Without a start there was no touch,
// and the result stays empty. A drag that is too slow or too short for a flick keeps the kind
// `nothing`, but still reports its distance.
DragResult release_result(const gameSystem& sys, const DragArea& area, bool flick_on,
                          int flick_time) {
    DragResult result;
    if (!area.start.is_set()) return result;
    result.position = {area.end.x - area.start_area.x, area.end.y - area.start_area.y};
    if (!area.is_dragging) {
        result.cell = cell_at(area.grid, result.position);
        if (result.cell >= 0) result.kind = DragResult::tap;
        return result;
    }
    result.dx = area.end.x - area.start.x;
    result.dy = area.end.y - area.start.y;
    const int x_distance = std::abs(result.dx), y_distance = std::abs(result.dy);
    const int distance = std::max(x_distance, y_distance);
    // The finger may also be missing because it no longer matches the area. Only a recorded end of
    // the touch makes a flick.
    const bool was_lifted = area.touch >= 0 && touch_end(sys, area.touch).is_set();
    const bool is_flick =
        flick_on && was_lifted && area.time < flick_time && distance > kMinFlickDistance;
    if (!is_flick) return result;
    result.kind = DragResult::flick;
    result.strength = flick_strength(distance);
    // A flick is either horizontal or vertical.
    if (x_distance < y_distance) {
        result.dx = 0;
    } else {
        result.dy = 0;
    }
    return result;
}

int cell_size(const DragList& list) {
    // At least 1, because with a size of 0 the loops in `apply_scroll` would run through the list
    // even at offset 0.
    return std::max(1, list.vertical ? list.height : list.width);
}
int items_per_step(const DragList& list) { return list.vertical ? list.columns : 1; }

int max_first_item(const DragList& list) {
    // In a horizontal list, `rows` is the number of visible items.
    if (!list.vertical) return std::max(0, list.items - list.rows);
    // Rounds up, so that a partly filled last row counts: 10 items in 3 columns are 4 rows. If 3
    // rows are visible, the last possible first item is 3.
    const int rows = (list.items + list.columns - 1) / list.columns;
    return std::max(0, (rows - list.rows) * list.columns);
}

/// Converts the list's scroll offset into whole steps and keeps the remainder. Stops at both ends
/// of the list.
void apply_scroll(DragList& list) {
    const float size = static_cast<float>(cell_size(list));
    // A positive offset reveals earlier items. With a cell size of 40, offset 95 and one column,
    // item 5 becomes item 3 and 15 pixels remain.
    while (list.offset >= size && list.first_item > 0) {
        list.first_item = std::max(0, list.first_item - items_per_step(list));
        list.offset -= size;
    }
    while (list.offset <= -size && list.first_item < max_first_item(list)) {
        list.first_item = std::min(max_first_item(list), list.first_item + items_per_step(list));
        list.offset += size;
    }
    const bool past_start = list.first_item <= 0 && list.offset > 0;
    const bool past_end = list.first_item >= max_first_item(list) && list.offset < 0;
    if (past_start || past_end) list.offset = list.speed = list.snap_speed = 0;
}

/// Starts moving a released list to a whole step. A vertical list continues in its direction, a
/// horizontal one moves to the nearer step. `speed` is the speed in pixels per frame.
void start_snapping(DragList& list, float speed = kMinGlideSpeed) {
    list.speed = 0;
    if (list.offset == 0) return;
    // With a width of 100, an offset of 50 moves back and one of 51 moves on to the next item.
    const bool snaps_back =
        !list.vertical && std::abs(list.offset) * 2 <= static_cast<float>(cell_size(list));
    const float continued_speed = list.offset > 0 ? speed : -speed;
    list.snap_speed = snaps_back ? -continued_speed : continued_speed;
}

// Moves first and slows down afterwards. A speed of 50 moves the list by 50, 20 and 8 pixels; the
// remaining 3.2 is below the minimum, so a vertical list then snaps at 3 pixels per frame.
void update_glide(DragList& list) {
    list.offset += list.speed;
    list.speed *= kFriction;
    apply_scroll(list);
    const float speed = std::abs(list.speed);
    if (speed >= kMinGlideSpeed) return;
    // A vertical list continues at its current speed. A horizontal one may have to turn back.
    start_snapping(list, list.vertical ? std::max(1.0F, std::floor(speed)) : kMinGlideSpeed);
}

void update_snap(DragList& list) {
    const float before = list.offset;
    const int first = list.first_item;
    list.offset += list.snap_speed;
    apply_scroll(list);
    // The list has arrived when it passes a whole step or when less than one frame's movement is
    // left. At a snap speed of -5, an offset of 12 becomes 7, then 2, which is set to 0.
    const bool has_crossed = list.first_item != first || (before > 0) != (list.offset > 0);
    if (has_crossed || std::abs(list.offset) < std::abs(list.snap_speed))
        list.offset = list.snap_speed = 0;
}

/// Lets a flicked list glide.
void start_glide(DragList& list, const DragResult& flick) {
    constexpr std::array kSpeeds{20.0F, 30.0F, 40.0F, 50.0F};  // by strength of the flick
    const int distance = list.vertical ? flick.dy : flick.dx;
    // `release_result` clears the smaller axis, so a flick across the list's direction has
    // distance 0 here and only lets the list settle.
    if (distance) {
        list.speed = distance > 0 ? kSpeeds[flick.strength] : -kSpeeds[flick.strength];
    } else {
        start_snapping(list);
    }
}

/// Turns a list by the movement of the mouse wheel.
void scroll_with_wheel(DragList& list, const rt::Devices* devices) {
    const float notches = devices ? devices->wheel() : 0;
    if (notches == 0) return;
    list.offset += notches * static_cast<float>(cell_size(list));
    apply_scroll(list);
}

void follow_finger(DragList& list, Point from, Point to) {
    list.offset += static_cast<float>(list.vertical ? to.y - from.y : to.x - from.x);
    apply_scroll(list);
}

/// Scrolls a list by one frame: with the mouse wheel, with the finger, or by itself after a flick.
/// `previous_position` is where the finger was in the last frame.
void scroll_list(const gameSystem& sys, DragArea& area, DragList& list, const DragResult& drag,
                 Point previous_position) {
    // Has to be read before the wheel is applied, since reaching an end of the list clears both
    // speeds.
    const bool was_moving = list.speed != 0 || list.snap_speed != 0;
    scroll_with_wheel(list, sys.devices);
    const bool is_touched = area.touch >= 0;
    if (was_moving && is_touched) {
        list.speed = list.snap_speed = 0;
        area.is_dragging = true;  // touching a moving list stops it, but doesn't tap an item
    }
    // In the first frame of a touch there is no previous position, so the list doesn't jump to the
    // finger.
    if (is_touched && area.is_dragging && previous_position.is_set()) {
        follow_finger(list, previous_position, area.end);
    } else if (drag.kind == DragResult::flick) {
        start_glide(list, drag);
    } else if (list.speed != 0) {
        update_glide(list);
    } else if (list.snap_speed != 0) {
        update_snap(list);
    } else if (!is_touched && list.offset != 0) {
        start_snapping(list);
    }
}

void keep_cursor_visible(const DragList& list, int& cursor) {
    const int visible = list.rows * list.columns;
    // Keeps the column: with 3 columns and first item 6, cursor 4 moves to 7.
    if (cursor < list.first_item) cursor = list.first_item + cursor % list.columns;
    while (cursor >= list.first_item + visible) cursor -= list.columns;
    // The last row may be shorter than the cursor's column, and an empty list gives 0.
    cursor = std::clamp(cursor, 0, std::max(0, list.items - 1));
}

}  // namespace

// Leaves the touch, start and time of a running drag alone, so declaring the area again in each
// frame doesn't interrupt it. It doesn't count as a query either: only `drag_ctrl` clears `stale`.
void drag_area_set(GameLib& app, int drag_id, Box start_area, Box drag_area, const DragGrid& grid) {
    DragArea& area = app.sys->drag_areas[drag_id];
    for (Box* box : {&start_area, &drag_area}) {
        box->x += app.sys->screen_ofx;
        box->y += app.sys->screen_ofy;
    }
    area.is_set = true;
    area.start_area = start_area;
    area.drag_area = drag_area;
    area.grid = grid;
}

namespace {

/// Returns the result of a drag whose finger has been lifted.
DragResult finish_drag(const gameSystem& sys, DragArea& area, bool flick_on, int flick_time) {
    // At a low frame rate, a finger may drag and lift between two frames.
    const Point end = area.touch < 0 ? Point{} : touch_end(sys, area.touch);
    if (!area.is_dragging && end.is_set() && area.start.is_set() &&
        std::hypot(end.x - area.start.x, end.y - area.start.y) > kMinFlickDistance) {
        area.is_dragging = true;
        area.end = end;
    }
    // The result has to be taken before the reset, which erases the path it is computed from.
    const DragResult result = release_result(sys, area, flick_on, flick_time);
    reset_drag(area);
    return result;
}

/// Returns how far a finger has dragged. A drag only begins after `min_distance` pixels.
DragResult continue_drag(const gameSystem& sys, DragArea& area, int touch, int min_distance) {
    area.touch = touch;
    constexpr int kMaxTime = 100;
    area.time = std::min(area.time + 1, kMaxTime);
    area.end = finger_position(sys, touch);
    // The drag is measured from the first position seen in this area, which can differ from where
    // the touch began.
    if (!area.start.is_set()) area.start = area.end;

    DragResult result;
    result.position = {area.end.x - area.start_area.x, area.end.y - area.start_area.y};
    const int dx = area.end.x - area.start.x, dy = area.end.y - area.start.y;
    // Compares squares, so with a minimum of 10 a movement of (6, 8) is enough. The flag stays set
    // even if the finger returns to its start, so that such a touch doesn't end as a tap.
    if (dx * dx + dy * dy >= min_distance * min_distance) area.is_dragging = true;
    if (!area.is_dragging) return result;
    result.dx = dx;
    result.dy = dy;
    result.kind = DragResult::dragging;
    return result;
}

}  // namespace

DragResult drag_ctrl(GameLib& app, int drag_id, bool flick_on, int flick_time, int dist) {
    DragArea& area = app.sys->drag_areas[drag_id];
    if (!area.is_set) return {};
    // Comes before the early returns, so that an area that is waiting or interrupted by a
    // direction key isn't removed by `drag_area_clr`.
    area.stale = false;
    if (area.wait > 0) {
        --area.wait;
        return {};
    }
    if (app.joy & kDirections) {
        reset_drag(area);
        return {DragResult::direction_key};
    }
    const int touch = dragging_finger(*app.sys, area);
    if (touch < 0) return finish_drag(*app.sys, area, flick_on, flick_time);
    return continue_drag(*app.sys, area, touch, dist);
}

void drag_button_init(GameLib& app, int drag_id, bool vertical, int width, int height, int items,
                      int rows, int columns, int first) {
    // Starts from a fresh list, which also ends any glide or snap of the previous one.
    // `max_first_item` and `keep_cursor_visible` divide by `columns`, so it must not be 0.
    DragList list;
    list.vertical = vertical;
    list.width = width;
    list.height = height;
    list.items = items;
    list.columns = std::max(1, columns);
    list.rows = std::max(1, rows);
    list.first_item = first;
    app.sys->drag_lists[drag_id] = list;
}

int drag_button_ctrl(GameLib& app, int drag_id, int& list_start, int& list_idx, bool flick_on,
                     int dist) {
    DragArea& area = app.sys->drag_areas[drag_id];
    DragList& list = app.sys->drag_lists[drag_id];
    if (!area.is_set) return -1;

    // `drag_ctrl` overwrites or clears `area.end`, so the last position has to be copied first.
    const Point previous_position = area.end;
    const DragResult result = drag_ctrl(app, drag_id, flick_on, kMaxFlickFrames, dist);
    list.stat = result.kind;
    if (result.kind == DragResult::tap) {
        // The last row can have empty cells: with 10 items and first item 9, a tap on cell 2 would
        // be item 11 and is dropped.
        const bool is_item = list.first_item + result.cell < list.items;
        return is_item ? result.cell : -1;
    }
    const bool can_scroll = list.items > list.rows * list.columns;
    if (!can_scroll) return -1;
    scroll_list(*app.sys, area, list, result, previous_position);
    list_start = list.first_item;
    const bool is_moving = drag_button_stat_chk(app, drag_id);
    // While the list moves, the cursor stays where it is; it is brought back into view once the
    // list rests.
    if (!is_moving) keep_cursor_visible(list, list_idx);
    return -1;
}

bool drag_button_stat_chk(const GameLib& app, int drag_id) {
    const DragList& list = app.sys->drag_lists[drag_id];
    // `drag_area_clr` doesn't reset the lists, so a removed area may still have a list with an
    // offset or speed.
    if (!app.sys->drag_areas[drag_id].is_set) return false;
    return list.stat == DragResult::dragging || list.stat == DragResult::flick || list.speed != 0 ||
           list.snap_speed != 0 || list.offset != 0;
}

bool drag_button_draw_ctrl(const GameLib& app, int drag_id, int& x, int& y, int& list_start) {
    if (!drag_button_stat_chk(app, drag_id)) return false;
    const DragList& list = app.sys->drag_lists[drag_id];
    int& position = list.vertical ? y : x;
    position += static_cast<int>(std::lround(list.offset));
    list_start = list.first_item;
    return true;
}

void drag_area_reset(GameLib& app) {
    for (DragArea& area : app.sys->drag_areas) area.stale = true;
}

void drag_area_clr(GameLib& app) {
    for (DragArea& area : app.sys->drag_areas) {
        // Clearing the whole area also drops its finger and path, so the next user of this id
        // starts without them.
        if (area.is_set && area.stale) area = {};
    }
}

}  // namespace seirinki
