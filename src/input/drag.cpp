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

constexpr int kFlickTime = 7;
constexpr int kShortestFlick = 20;
constexpr float kSlowest = 5;  ///< pixels per frame; below this speed a gliding list snaps to a row
constexpr float kFriction = 0.4F;

Point finger(const TouchTracker& touches, int i) {
    return {touches.touch_pos_x[i], touches.touch_pos_y[i]};
}
Point began_at(const TouchTracker& touches, int i) {
    return {touches.first_touch_pos_x[i], touches.first_touch_pos_y[i]};
}
Point ended_at(const TouchTracker& touches, int i) {
    return {touches.last_touch_pos_x[i], touches.last_touch_pos_y[i]};
}

/// Returns the finger that presses or drags this area, or -1 if there is none.
int dragging_finger(const TouchTracker& touches, const DragArea& area) {
    for (int i = 0; i < 3; ++i) {
        if (area.touch != -1 && area.touch != i) continue;
        if (!finger(touches, i).there() || ended_at(touches, i).there()) continue;
        if (area.begin.encloses(began_at(touches, i))) return i;
        if (area.touch == i && area.go_on.encloses(finger(touches, i))) return i;
    }
    return -1;
}

void reset(DragArea& area) {
    area.start = area.end = {};
    area.touch = -1;
    area.dragging = false;
    area.time = 0;
}

int cell_at(const DragGrid& grid, Point place) {
    for (int i = 0; i < grid.cells; ++i) {
        const int column = grid.columns ? i % grid.columns : i;
        const int row = grid.columns ? i / grid.columns : 0;
        Box cell = grid.cell;
        cell.x += column * grid.pitch_x;
        cell.y += row * grid.pitch_y;
        if (cell.encloses(place)) return i;
    }
    return -1;
}

int flick_strength(int way) { return way > 100 ? 3 : way > 70 ? 2 : way > 30 ? 1 : 0; }

DragAnswer released(const gameSystem& sys, const DragArea& area, bool flick_on, int flick_time) {
    DragAnswer answer;
    if (!area.start.there()) return answer;
    answer.place = {area.end.x - area.begin.x, area.end.y - area.begin.y};
    if (!area.dragging) {
        answer.cell = cell_at(area.grid, answer.place);
        if (answer.cell >= 0) answer.kind = DragAnswer::tap;
        return answer;
    }
    answer.dx = area.end.x - area.start.x;
    answer.dy = area.end.y - area.start.y;
    const bool ended = area.touch >= 0 && ended_at(sys, area.touch).there();
    if (!flick_on || area.time >= flick_time || !ended) return answer;
    const int way_x = std::abs(answer.dx);
    const int way_y = std::abs(answer.dy);
    if (std::max(way_x, way_y) <= kShortestFlick) return answer;
    answer.kind = DragAnswer::flick;
    answer.strength = flick_strength(std::max(way_x, way_y));
    (way_x < way_y ? answer.dx : answer.dy) = 0;  // a flick is either horizontal or vertical
    return answer;
}

int cell_size(const DragList& list) {
    return std::max(1, list.vertical ? list.height : list.width);
}
int step(const DragList& list) { return list.vertical ? list.columns : 1; }

int last_first(const DragList& list) {
    if (!list.vertical) return std::max(0, list.items - list.rows);
    const int rows = (list.items + list.columns - 1) / list.columns;
    return std::max(0, (rows - list.rows) * list.columns);
}

/// Converts the list's scroll offset into whole steps and keeps the remainder. Stops at both ends
/// of the list.
void settle(DragList& list) {
    const float size = static_cast<float>(cell_size(list));
    while (list.offset >= size && list.first > 0) {
        list.first = std::max(0, list.first - step(list));
        list.offset -= size;
    }
    while (list.offset <= -size && list.first < last_first(list)) {
        list.first = std::min(last_first(list), list.first + step(list));
        list.offset += size;
    }
    const bool past_start = list.first <= 0 && list.offset > 0;
    const bool past_end = list.first >= last_first(list) && list.offset < 0;
    if (past_start || past_end) list.offset = list.speed = list.snap_speed = 0;
}

/// Starts moving a released list to a whole step. A vertical list continues in its direction, a
/// horizontal one moves to the nearer step. `pace` is the speed in pixels per frame.
void begin_rest(DragList& list, float pace = kSlowest) {
    list.speed = 0;
    if (list.offset == 0) return;
    const bool nearer_back =
        !list.vertical && std::abs(list.offset) * 2 <= static_cast<float>(cell_size(list));
    list.snap_speed = (list.offset > 0) != nearer_back ? pace : -pace;
}

void glide(DragList& list) {
    list.offset += list.speed;
    list.speed *= kFriction;
    settle(list);
    const float pace = std::abs(list.speed);
    if (pace >= kSlowest) return;
    begin_rest(list, list.vertical ? std::max(1.0F, std::floor(pace)) : kSlowest);
}

void rest(DragList& list) {
    const float before = list.offset;
    const int first = list.first;
    list.offset += list.snap_speed;
    settle(list);
    const bool crossed = list.first != first || (before > 0) != (list.offset > 0);
    if (crossed || std::abs(list.offset) < std::abs(list.snap_speed))
        list.offset = list.snap_speed = 0;
}

void keep_cursor_visible(const DragList& list, int& cursor) {
    const int visible = list.rows * list.columns;
    if (cursor < list.first) cursor = list.first + cursor % list.columns;
    while (cursor >= list.first + visible) cursor -= list.columns;
    cursor = std::clamp(cursor, 0, std::max(0, list.items - 1));
}

}  // namespace

void drag_area_set(GameLib& app, int drag_id, Box begin, Box go_on, const DragGrid& grid) {
    DragArea& area = app.sys->drag_areas[drag_id];
    for (Box* box : {&begin, &go_on}) {
        box->x += app.sys->screen_ofx;
        box->y += app.sys->screen_ofy;
    }
    area.set = true;
    area.begin = begin;
    area.go_on = go_on;
    area.grid = grid;
}

DragAnswer drag_ctrl(GameLib& app, int drag_id, bool flick_on, int flick_time, int dist) {
    DragArea& area = app.sys->drag_areas[drag_id];
    if (!area.set) return {};
    area.stale = false;
    if (area.wait > 0) {
        --area.wait;
        return {};
    }
    if (app.joy & kDirections) {
        reset(area);
        return {DragAnswer::direction_key};
    }
    const int touch = dragging_finger(*app.sys, area);
    if (touch < 0) {
        // At a low frame rate, a finger may drag and lift between two frames.
        const Point end = area.touch < 0 ? Point{} : ended_at(*app.sys, area.touch);
        if (!area.dragging && end.there() && area.start.there() &&
            std::hypot(end.x - area.start.x, end.y - area.start.y) > kShortestFlick) {
            area.dragging = true;
            area.end = end;
        }
        const DragAnswer answer = released(*app.sys, area, flick_on, flick_time);
        reset(area);
        return answer;
    }
    area.touch = touch;
    area.time = std::min(area.time + 1, 100);
    area.end = finger(*app.sys, touch);
    if (!area.start.there()) area.start = area.end;

    DragAnswer answer;
    answer.place = {area.end.x - area.begin.x, area.end.y - area.begin.y};
    answer.dx = area.end.x - area.start.x;
    answer.dy = area.end.y - area.start.y;
    if (!area.dragging && answer.dx * answer.dx + answer.dy * answer.dy >= dist * dist)
        area.dragging = true;
    if (!area.dragging) answer.dx = answer.dy = 0;
    if (area.dragging) answer.kind = DragAnswer::dragging;
    return answer;
}

void drag_button_init(GameLib& app, int drag_id, bool vertical, int width, int height, int items,
                      int rows, int columns, int first) {
    DragList list;
    list.vertical = vertical;
    list.width = width;
    list.height = height;
    list.items = items;
    list.columns = std::max(1, columns);
    list.rows = std::max(1, rows);
    list.first = first;
    app.sys->drag_lists[drag_id] = list;
}

int drag_button_ctrl(GameLib& app, int drag_id, int& list_start, int& list_idx, bool flick_on,
                     int dist) {
    DragArea& area = app.sys->drag_areas[drag_id];
    DragList& list = app.sys->drag_lists[drag_id];
    if (!area.set) return -1;

    const Point before = area.end;
    const bool moving = list.speed != 0 || list.snap_speed != 0;
    const DragAnswer answer = drag_ctrl(app, drag_id, flick_on, kFlickTime, dist);
    list.stat = answer.kind;
    if (answer.kind == DragAnswer::tap) {
        const bool there = list.first + answer.cell < list.items;
        return there ? answer.cell : -1;
    }
    if (list.items <= list.rows * list.columns) return -1;

    if (const float notches = app.sys->devices ? app.sys->devices->wheel() : 0) {
        list.offset += notches * static_cast<float>(cell_size(list));
        settle(list);
    }
    const bool touched = area.touch >= 0;
    if (moving && touched) {
        list.speed = list.snap_speed = 0;
        area.dragging = true;  // touching a moving list stops it, but doesn't tap an item
    }
    if (touched && area.dragging && before.there()) {
        list.offset +=
            static_cast<float>(list.vertical ? area.end.y - before.y : area.end.x - before.x);
        settle(list);
    } else if (answer.kind == DragAnswer::flick) {
        constexpr std::array kSpeeds{20.0F, 30.0F, 40.0F, 50.0F};
        const int way = list.vertical ? answer.dy : answer.dx;
        if (way) list.speed = way > 0 ? kSpeeds[answer.strength] : -kSpeeds[answer.strength];
        if (!way) begin_rest(list);
    } else if (list.speed != 0) {
        glide(list);
    } else if (list.snap_speed != 0) {
        rest(list);
    } else if (!touched && list.offset != 0) {
        begin_rest(list);
    }
    list_start = list.first;
    if (!drag_button_stat_chk(app, drag_id)) keep_cursor_visible(list, list_idx);
    return -1;
}

bool drag_button_stat_chk(const GameLib& app, int drag_id) {
    const DragList& list = app.sys->drag_lists[drag_id];
    if (!app.sys->drag_areas[drag_id].set) return false;
    return list.stat == DragAnswer::dragging || list.stat == DragAnswer::flick || list.speed != 0 ||
           list.snap_speed != 0 || list.offset != 0;
}

bool drag_button_draw_ctrl(const GameLib& app, int drag_id, int& x, int& y, int& list_start) {
    if (!drag_button_stat_chk(app, drag_id)) return false;
    const DragList& list = app.sys->drag_lists[drag_id];
    (list.vertical ? y : x) += static_cast<int>(std::lround(list.offset));
    list_start = list.first;
    return true;
}

void drag_area_reset(GameLib& app) {
    for (DragArea& area : app.sys->drag_areas) area.stale = true;
}

void drag_area_clr(GameLib& app) {
    for (DragArea& area : app.sys->drag_areas) {
        if (area.set && area.stale) area = {};
    }
}

}  // namespace seirinki
