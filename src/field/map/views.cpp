#include "field/map/views.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

#include "field/actors/character_table.h"
#include "field/actors/current_ride.h"
#include "field/actors/shoes.h"
#include "field/actors/tap_walk.h"
#include "field/map/clouds.h"
#include "field/map/map_file.h"
#include "field/map/view_moves.h"
#include "input/touches.h"
#include "script/transitions.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

/// Width, in pixels, of the band at each edge of a wrap-around map that repeats the opposite side.
constexpr int kWrapBand = 540;
constexpr int kMaxGlideDistance = 300, kScriptedSpeed = 600;
/// Marks a view that has to jump to its target instead of gliding there.
constexpr int kJumpToTarget = -9999;
constexpr int kJumpFrames = 4;  ///< frames in which the view jumps after the views have changed

bool has_two_views(const GameLib& app) { return get(app, saved::split_view) != 0; }

bool has_free_scroll(const GameLib& app) { return get(app, saved::free_scroll) != 0; }

void gctrl_v2_scr_data_set(GameLib& app, int view, int character, int left, int width) {
    const int height = app.sys->screen_height;
    app.v2_scr_ofs_x[view] = left;
    app.v2_scr_ofs_y[view] = 0;
    app.v2_scr_put_dot_size_x[view] = width;
    app.v2_scr_put_dot_size_y[view] = height;
    app.v2_scr_x[view] = app.gchr_x[character];
    app.v2_scr_y[view] = app.gchr_y[character];
    app.v2_scr_min_x[view] = app.v2_scr_min_y[view] = 0;
    app.v2_scr_max_x[view] = app.map_size_x * kCellSize;
    app.v2_scr_max_y[view] = app.map_size_y * kCellSize;
    set(app, saved::view_characters[view], character);
}

/// Computes the position of a view along one axis.
struct Axis {
    int low, high;  ///< the view can show positions from `low` up to, but not including, `high`
    int size;       ///< of the view
    int centred(int middle) const {
        if (high - low <= size) return low - (size - (high - low)) / 2;
        return std::clamp(middle - size / 2, low, high - size);
    }
};
Axis horizontal_axis(const GameLib& app) {
    return {app.scr_min_x, app.scr_max_x, app.scr_put_dot_size_x};
}
Axis vertical_axis(const GameLib& app) {
    return {app.scr_min_y, app.scr_max_y, app.scr_put_dot_size_y};
}

/// Returns how far to move a character near an edge so that the character continues on the opposite
/// side, or 0 if the character isn't near an edge.
int wrap_offset(int at, int low, int high) {
    if (at < low + kWrapBand) return high - low - 2 * kWrapBand;
    if (at > high - kWrapBand - 1) return -(high - low - 2 * kWrapBand - 2);
    return 0;
}

void wrap_player(GameLib& app) {
    const int num = app.plyIdx;
    const int dx = wrap_offset(app.gchr_x[num], app.scr_min_x, app.scr_max_x);
    const int dy = wrap_offset(app.gchr_y[num], app.scr_min_y, app.scr_max_y);
    if (!dx && !dy) return;
    map_top_obj_ofs_add(app, dx, dy);
    set_character_position(app, num, app.gchr_x[num] + dx, app.gchr_y[num] + dy);
    gctrl_play_pos_set(app, num);
    app.scr_x += dx;
    app.scr_y += dy;
    route_search_loop(app, dx, dy);
}

/// Corrects the left edge of a view that a scene has placed next to a wall, so that the extra width
/// of a wide screen shows more of the room and not the area behind the wall.
int clamp_to_room(const GameLib& app, int left) {
    if (!has_free_scroll(app) || app.scr_stop_idx >= app.scr_stop_cnt) return left;
    const float zoom = app.sys->layer_zoom[kMapLayer];
    const auto half = [&](int width) {  // of the part of the map that is `width` pixels on screen
        return static_cast<int>(static_cast<float>(width) / zoom) / 2;
    };
    const int size = app.scr_put_dot_size_x, middle = left + size / 2;
    const auto& [room_left, room_top, room_right, room_bottom] = app.scr_stop[app.scr_stop_idx];
    // The view may show the room, and also what a screen of normal width would show around it.
    const int first_shown = std::min<int>(room_left, middle - half(kCanvasWidth));
    const int last_shown = std::max<int>(room_right, middle + half(kCanvasWidth));
    const int min_middle = first_shown + half(size), max_middle = last_shown - half(size);
    return min_middle < max_middle ? std::clamp(middle, min_middle, max_middle) - size / 2 : left;
}

/// Enlarges the edges of a room that is smaller than the screen, so that it is centred.
void centre_small_room(GameLib& app) {
    const int more_x = app.sys->screen_width - (app.scr_max_x - app.scr_min_x);
    const int more_y = app.sys->screen_height - (app.scr_max_y - app.scr_min_y);
    if (more_x <= 0 || more_y <= 0) return;
    app.scr_min_x -= more_x / 2;
    app.scr_min_y -= more_y / 2;
    app.scr_max_x = app.scr_min_x + app.sys->screen_width;
    app.scr_max_y = app.scr_min_y + app.sys->screen_height;
}

/// Returns the highest speed at which the view follows its target, in pixels per frame.
int view_speed(GameLib& app) {
    if (get(app, saved::script_controls_view) || app.move_chr_cnt > 0 || IsViewMove(app))
        return kScriptedSpeed;
    const bool is_party_fast = !on_foot(app) || get(app, saved::double_walk_speed) ||
                               has_flags(app, app.plyIdx, character_flag::knocked_back);
    const int walking_speed = kCellSize / std::max(1, app.sys->cel_move_cnt);
    return is_party_fast ? 2 * walking_speed : walking_speed;
}

// `next_sroll_init` determines how the view reaches its target. If it is positive, the view jumps
// there for this number of frames. If it is negative, it glides there within this number of frames.
// If it is 0, the view follows its target at the speed of the party.

bool is_view_gliding(const GameLib& app) { return app.next_sroll_init < 0; }
bool is_view_jumping(const GameLib& app) { return app.next_sroll_init > 0; }
void start_view_glide(GameLib& app, int frames) { app.next_sroll_init = -frames; }
void start_view_jump(GameLib& app, int frames) { app.next_sroll_init = frames; }

int move_towards(int from, int to, int step) { return from + std::clamp(to - from, -step, step); }

}  // namespace

void v2_scr_push(GameLib& app, int view) {
    app.scr_x = app.v2_scr_x[view];
    app.scr_y = app.v2_scr_y[view];
    app.scr_min_x = app.scr_min_base_x = app.v2_scr_min_x[view];
    app.scr_min_y = app.scr_min_base_y = app.v2_scr_min_y[view];
    app.scr_max_x = app.scr_max_base_x = app.v2_scr_max_x[view];
    app.scr_max_y = app.scr_max_base_y = app.v2_scr_max_y[view];
    app.scr_put_dot_size_x = app.v2_scr_put_dot_size_x[view];
    app.scr_put_dot_size_y = app.v2_scr_put_dot_size_y[view];
    app.scr_ofs_x = app.v2_scr_ofs_x[view];
    app.scr_ofs_y = app.v2_scr_ofs_y[view];
    app.v2_scr_chr = get(app, saved::view_characters[view]);
    // If a scene shows another room, use the edges and the zoom of that room.
    const PixelPosition followed = position_of(app, app.v2_scr_chr);
    const PixelPosition seen = IsViewScroll(app) ? view_centre(app) : followed;
    gctrl_map_stop_set(app, seen.x, seen.y);
}

void v2_scr_pop(GameLib& app, int view) {
    app.v2_scr_x[view] = app.scr_x;
    app.v2_scr_y[view] = app.scr_y;
    app.v2_scr_min_x[view] = app.scr_min_x;
    app.v2_scr_min_y[view] = app.scr_min_y;
    app.v2_scr_max_x[view] = app.scr_max_x;
    app.v2_scr_max_y[view] = app.scr_max_y;
}

void show_views(GameLib& app, int first, int second) {
    const int width = app.sys->screen_width;
    const bool two = second >= 0;
    set(app, saved::split_view, two);
    gctrl_v2_scr_data_set(app, 0, first, 0, two ? width / 2 : width);
    if (two) gctrl_v2_scr_data_set(app, 1, second, width / 2, width / 2);
    start_view_jump(app, kJumpFrames);
    v2_scr_push(app, 0);
}

void set_up_views(GameLib& app) {
    constexpr int kNoCharacter = -1, kSecondCharacter = 1;
    show_views(app, app.plyIdx, has_two_views(app) ? kSecondCharacter : kNoCharacter);
}

void fit_views(GameLib& app) {
    if (!app.map_size_x) return;
    const int views = has_two_views(app) ? 2 : 1, width = app.sys->screen_width / views;
    for (int view = 0; view < views; ++view) {
        int &left = app.v2_scr_x[view], &size = app.v2_scr_put_dot_size_x[view];
        const bool free = has_free_scroll(app);
        const bool at_left_edge = !free && left <= app.v2_scr_min_x[view];
        const bool at_right_edge = !free && left + size >= app.v2_scr_max_x[view];
        int by = (size - width) / 2;  // keeps the centre
        if (at_right_edge && !at_left_edge) by = size - width;
        if (at_left_edge && !at_right_edge) by = 0;
        if (view == 0) shift_view(app, by);
        left += by;
        size = width;
        app.v2_scr_ofs_x[view] = view * width;
    }
    start_view_jump(app, kJumpFrames);
    v2_scr_push(app, 0);
}

void gctrl_scroll_map(GameLib& app, int xpos, int ypos, int /*width*/, int /*height*/) {
    if (IsViewScroll(app)) {
        const bool stays_in_area = IsScrollStop(app);
        const auto limited = [&](const Axis& axis, int at) {
            return stays_in_area ? axis.centred(at + axis.size / 2) : at;
        };
        app.scr_now_x = clamp_to_room(app, limited(horizontal_axis(app), app.view_x));
        app.scr_now_y = limited(vertical_axis(app), app.view_y);
        return;
    }
    if (app.scr_loop_flg) {
        wrap_player(app);
        xpos = app.gchr_x[app.v2_scr_chr];
        ypos = app.gchr_y[app.v2_scr_chr];
    }
    const PixelPosition start = centred_view(app, {xpos, ypos});
    app.scr_now_x = start.x;
    app.scr_now_y = start.y;
}

PixelPosition centred_view(const GameLib& app, PixelPosition cell) {
    const int x = cell.x + kCellSize / 2, y = cell.y + kCellSize / 2;
    if (app.scr_loop_flg || has_free_scroll(app))
        return {x - app.scr_put_dot_size_x / 2, y - app.scr_put_dot_size_y / 2};
    return {horizontal_axis(app).centred(x), vertical_axis(app).centred(y)};
}

void glide_to_target(GameLib& app) {
    const int x = app.scr_now_x, y = app.scr_now_y;
    const bool must_jump = app.scr_x == kJumpToTarget ||
                           std::abs(x - app.scr_x) > kMaxGlideDistance ||
                           std::abs(y - app.scr_y) > kMaxGlideDistance;
    const bool should_glide =
        is_view_gliding(app) && !must_jump && !IsViewScroll(app) && !is_screen_covered(app);
    if (should_glide) {
        if (app.sys->not_render_flg) return;  // this frame isn't shown
        const int frames_left = -app.next_sroll_init;
        ++app.next_sroll_init;
        app.scr_x += (x - app.scr_x) / frames_left;
        app.scr_y += (y - app.scr_y) / frames_left;
        return;
    }
    if (is_view_gliding(app) || is_view_jumping(app) || must_jump) {
        app.scr_x = x;
        app.scr_y = y;
        app.next_sroll_init = std::max(0, app.next_sroll_init - 1);
        return;
    }
    const int step = view_speed(app);
    app.scr_x = move_towards(app.scr_x, x, step);
    app.scr_y = move_towards(app.scr_y, y, step);
}

void jump_to_target(GameLib& app) {
    constexpr int kFrames = 2;
    start_view_jump(app, kFrames);
    // This makes the view jump even if `next_sroll_init` is changed before the next frame.
    app.scr_x = kJumpToTarget;
    app.scr_y = kJumpToTarget;
}

void gctrl_char_view_change(GameLib& app, int num) {
    int view = 0;
    if (has_two_views(app)) {  // only a view that already follows the character jumps
        if (get(app, saved::view_characters[0]) != num) view = 1;
        if (get(app, saved::view_characters[view]) != num) return;
    }
    set(app, saved::view_characters[view], num);
    constexpr int kExtraJumpFrames = 5;
    start_view_jump(app, std::max(0, app.next_sroll_init) + kExtraJumpFrames);
}

void glide_to_character(GameLib& app, int num, PixelPosition from) {
    const PixelPosition position = position_of(app, num);
    const bool follows = !has_two_views(app) && get(app, saved::view_characters[0]) == num;
    // The party can walk on immediately after sitting down or getting up, and the view has to keep
    // up with it.
    if (!follows || position == from || is_view_jumping(app)) return;
    const int area = map_stop_area_chk(app, position.x, position.y);
    const bool is_visible =
        area == map_stop_area_chk(app, from.x, from.y) && !is_screen_covered(app);
    constexpr int kGlideFrames = 14, kJumpFrame = 1;
    if (is_visible) {
        start_view_glide(app, kGlideFrames);
    } else {
        start_view_jump(app, kJumpFrame);
    }
}

int gctrl_v2_chr_view_idx_area_get(const GameLib& app, int num) {
    for (int view = 0; view <= (has_two_views(app) ? 1 : 0); ++view) {
        const int left = app.v2_scr_x[view] - kCellSize, top = app.v2_scr_y[view] - kCellSize;
        const int right = app.v2_scr_x[view] + app.v2_scr_put_dot_size_x[view];
        const int bottom = app.v2_scr_y[view] + app.v2_scr_put_dot_size_y[view];
        const bool is_visible =
            app.gchr_x[num] < right && app.gchr_x[num] + app.gchr_atr_size_x[num] > left &&
            app.gchr_y[num] < bottom && app.gchr_y[num] + app.gchr_atr_size_y[num] > top;
        if (is_visible) return view;
    }
    return -1;
}

int map_stop_area_chk2(const GameLib& app, int x, int y) {
    for (int i = 0; i < app.scr_stop_cnt; ++i) {
        const auto& [left, top, right, bottom] = app.scr_stop[i];
        if (x >= left && x < right && y >= top && y < bottom) return i;
    }
    return -1;
}

int map_stop_area_chk(const GameLib& app, int x, int y) {
    return std::max(0, map_stop_area_chk2(app, x, y));
}

int GetMapStopAreaView(const GameLib& app) { return app.scr_stop_idx; }

void gctrl_map_stop_set(GameLib& app, int x, int y) {
    const int width = app.map_size_x * kCellSize, height = app.map_size_y * kCellSize;
    const int area = map_stop_area_chk2(app, x, y);
    // Each area has its own default zoom. Keep the zoom that the player or a scene has set.
    const bool had_default_zoom = app.sys->layer_zoom[kMapLayer] == GetMapCameraZoom(app);
    app.scr_stop_idx = std::max(0, area);
    if (had_default_zoom) app.sys->layer_zoom[kMapLayer] = GetMapCameraZoom(app);
    app.scr_min_x = app.scr_min_y = 0;
    app.scr_max_x = width;
    app.scr_max_y = height;
    if (area < 0) return;
    const auto& [left, top, right, bottom] = app.scr_stop[area];
    app.scr_min_x = left - app.map_area_addx;
    app.scr_min_y = top - app.map_area_addy;
    app.scr_max_x = std::min(right + app.map_area_addx, width);
    app.scr_max_y = std::min(bottom + app.map_area_addy, height);
    centre_small_room(app);
}

float GetMapCameraZoom(const GameLib& app) {
    constexpr float kWorldZoom = 0.8F;
    if (get(app, saved::map) == 0) return kWorldZoom;
    if (app.scr_stop_idx < 0 || app.scr_stop_idx >= app.scr_stop_cnt) return 1;
    const auto& [left, top, right, bottom] = app.scr_stop[app.scr_stop_idx];
    const float x_zoom =
        static_cast<float>(app.sys->screen_width) / static_cast<float>(right - left);
    const float y_zoom =
        static_cast<float>(app.sys->screen_height) / static_cast<float>(bottom - top);
    return std::max(1.0F, std::min(x_zoom, y_zoom));
}

void apply_pinch_zoom(GameLib& app) {
    constexpr float kZoomStep = 1.04F, kMinZoom = 0.6F, kMaxZoom = 2;
    float& zoom = app.sys->layer_zoom[kMapLayer];
    if (app.sys->pinch_flg == pinch::opening) zoom *= kZoomStep;
    if (app.sys->pinch_flg == pinch::closing) zoom /= kZoomStep;
    zoom = std::clamp(zoom, kMinZoom, kMaxZoom);
}

bool zoom_to_default(GameLib& app, int frames) {
    const float default_zoom = GetMapCameraZoom(app);
    float& zoom = app.sys->layer_zoom[kMapLayer];
    // The zoom effect only supports whole percentages, but the default zoom of a room can be a
    // value like 115.7 %.
    if (std::lround(100 * zoom) == std::lround(100 * default_zoom)) {
        zoom = default_zoom;
        return false;
    }
    if (get(app, saved::screen_fill))
        zoom = default_zoom;
    else
        efe_set(app, kZoom, frames, static_cast<int>(std::lround(100 * default_zoom)));
    return true;
}

void CelMoveCntSet(GameLib& app) {
    // The party moves more slowly on the world map, unless this option is set.
    const bool has_world_speed =
        get(app, saved::map) == 0 && !get(app, saved::world_steps_as_on_maps);
    const bool flies_over_world = has_world_speed && in_airship(app);
    int normal_frames = frames_per_cell::walking;
    if (has_world_speed) normal_frames = frames_per_cell::on_world_map;
    if (flies_over_world) normal_frames = frames_per_cell::flying;
    // Running also makes the ship faster. The airship over the world always has the same speed.
    const bool is_running = IsDashShoesOn(app) && !flies_over_world;
    app.sys->cel_move_cnt = is_running ? frames_per_cell::running : normal_frames;
    app.sys->fairy_move_ofs = normal_frames;  // followers are one cell behind each other
}

}  // namespace seirinki
