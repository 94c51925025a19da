#include "field/actors/tap_walk.h"

#include <algorithm>
#include <cstdlib>
#include <optional>

#include "field/actors/character_table.h"
#include "field/actors/hits.h"
#include "field/actors/land.h"
#include "field/actors/rides.h"
#include "field/actors/route.h"
#include "field/actors/warps.h"
#include "input/keys.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

constexpr int kTapWait = 8, kPatience = 5, kNone = -1;

enum class Control { route, straight };
Control control(const GameLib& app) {
    return get(app, place::option_move_mode) == 1 ? Control::straight : Control::route;
}

Dot player(const GameLib& app) { return {app.gchr_x[app.plyIdx], app.gchr_y[app.plyIdx]}; }

bool has_target(const GameLib& app) {
    return app.ply_next_pos_x != kNone || app.ply_next_pos_y != kNone;
}

void set_point(GameLib& app, int x, int y) {
    app.ply_next_pos_x = static_cast<std::int16_t>(x);
    app.ply_next_pos_y = static_cast<std::int16_t>(y);
}

/// The goal, which the map marks.
void set_goal(GameLib& app, int x, int y, int target) {
    app.ply_next_pos_disp_x = static_cast<std::int16_t>(x);
    app.ply_next_pos_disp_y = static_cast<std::int16_t>(y);
    app.ply_next_talk_id = static_cast<std::int16_t>(target);
}

void forget_target(GameLib& app) {
    set_point(app, kNone, kNone);
    set_goal(app, kNone, kNone, kTappedGround);
    app.ply_next_pos_old_x = app.ply_next_pos_old_y = kNone;
    app.ply_next_hosei_x = app.ply_next_hosei_y = kNone;
    app.ply_next_key_dir = kNone;
    app.ply_next_pos_key = 0;
    app.ply_next_move_not_cnt = 0;
}

/// The place of the map under the finger, or where it was lifted.
std::optional<Dot> tapped(const GameLib& app) {
    const gameSystem& sys = *app.sys;
    const bool down = sys.touch_pos_x[0] != -1;
    const int x = down ? sys.touch_pos_x[0] : sys.last_touch_pos_x[0];
    const int y = down ? sys.touch_pos_y[0] : sys.last_touch_pos_y[0];
    if (x == -1 || sys.pinch_flg) return std::nullopt;
    const float zoom = sys.layer_zoom[1];
    const auto unzoomed = [&](int at, int margin, int size) {
        const int middle = (2 * margin + size) / 2;
        return static_cast<int>(static_cast<float>(at - middle) / zoom +
                                static_cast<float>(middle));
    };
    return Dot{app.scr_x + unzoomed(x, sys.screen_ofx, 1136),
               app.scr_y + unzoomed(y, sys.screen_ofy, 640)};
}

/// What stands or lies where the finger was.
int what_is_at(GameLib& app, Dot at) {
    const int mx = at.x / kCell, my = at.y / kCell;
    const bool free = passable(app, map_hit_get(app, app.plyIdx, mx, my, false, -1));
    const bool route = control(app) == Control::route;
    const int wall = route && on_foot(app) ? kTappedGround : kTappedWall;
    if (!on_foot(app)) return free ? kTappedGround : wall;
    const Dot cell = {mx * kCell, my * kCell};
    int other = route ? chr_box_hit_chk(app, app.plyIdx, cell.x, cell.y) : -1;
    if (other < 0) other = chr_hit_chk_sub(app, app.plyIdx, at);
    if (other > 0 && !(other == 1 && on_world_map(app))) return other;
    if (!free) return wall;
    const int warp = map_worp_chk(app, cell.x, cell.y);
    return warp < 0 ? kTappedGround : kTappedWarp + warp;
}

/// A route is only searched on a new map when the player has changed its level.
int changed_level(GameLib& app) {
    const Dot at = player(app);
    const int kept = get_ply_height(app);
    const int level = kept ? kept : map_dat_height_get(app, at.x / kCell, at.y / kCell, -1);
    if (app.back_ply_height == level) return -1;
    return app.back_ply_height = level;
}

/// First back to a corner of the grid, then along the axis with the longer way.
void begin_route(GameLib& app, Dot to) {
    const Dot at = player(app);
    const int cell = route_cell(app);
    const Dot corner = {on_grid(at.x, cell), on_grid(at.y, cell)};
    if (!app.scr_loop_flg) {
        app.ply_next_hosei_x = static_cast<std::int16_t>(corner.x);
        app.ply_next_hosei_y = static_cast<std::int16_t>(corner.y);
    }
    app.ply_next_key_dir = std::abs(to.y - corner.y) >= std::abs(to.x - corner.x);
    app.ply_next_key_dir_cnt = 0;
}

void take_tap(GameLib& app, Dot at) {
    const Dot row = {at.x, on_grid(at.y, kCell)};
    const int target = what_is_at(app, at);
    const Goal goal = next_map_posi_get(app, player(app), row, target, changed_level(app));
    if (goal.kind == Goal::Kind::refused) return;
    if (!has_target(app)) begin_route(app, goal.at);
    set_point(app, goal.at.x, goal.at.y);
    set_goal(app, goal.at.x, goal.at.y, target);
    if (goal.kind == Goal::Kind::blocked) {
        app.ply_next_pos_disp_x = app.ply_next_pos_disp_y = kNone;
    }
    if (const auto corner = next_map_posi_ctrl(app, player(app))) {
        set_point(app, corner->x, corner->y);
    }
    app.ply_next_pos_set_wait = kTapWait;
}

/// At a corner of the way, on to the next one.
void follow_route(GameLib& app) {
    if (!has_target(app) || player(app) != Dot{app.ply_next_pos_x, app.ply_next_pos_y}) return;
    const auto corner = next_map_posi_ctrl(app, player(app));
    if (!corner) return ply_next_pos_init(app);
    set_point(app, corner->x, corner->y);
}

std::int64_t key_towards(int way, int speed, std::int64_t less, std::int64_t more) {
    if (std::abs(way) < speed || way == 0) return 0;
    return way < 0 ? less : more;
}

std::int64_t across(int way, int speed) { return key_towards(way, speed, kLeft, kRight); }
std::int64_t down(int way, int speed) { return key_towards(way, speed, kUp, kDown); }

/// Back to the grid of the route, one axis after the other.
std::int64_t key_to_grid(GameLib& app, Dot at, int speed) {
    if (app.ply_next_hosei_x == kNone) return 0;
    const int dx = app.ply_next_hosei_x - at.x, dy = app.ply_next_hosei_y - at.y;
    if (dx == 0 && dy == 0) app.ply_next_hosei_x = app.ply_next_hosei_y = kNone;
    return dx != 0 ? across(dx, speed) : down(dy, speed);
}

std::int64_t key_on_route(GameLib& app) {
    const Dot at = player(app);
    const int speed = std::max<int>(1, app.gchr_spd[app.plyIdx]);
    if (const std::int64_t key = key_to_grid(app, at, speed)) return key;
    if (!has_target(app)) return 0;
    const int dx = app.ply_next_pos_x - at.x, dy = app.ply_next_pos_y - at.y;
    const bool stuck = app.ply_next_pos_old_x == at.x && app.ply_next_pos_old_y == at.y;
    if (stuck && (dx || dy)) {
        app.ply_next_key_dir = app.ply_next_key_dir == 0;
        if (++app.ply_next_key_dir_cnt >= kPatience) {
            ply_next_pos_init(app);
            return 0;
        }
    } else {
        app.ply_next_key_dir_cnt = 0;
    }
    app.ply_next_pos_old_x = static_cast<std::int16_t>(at.x);
    app.ply_next_pos_old_y = static_cast<std::int16_t>(at.y);
    const std::int64_t horizontal = across(dx, speed), vertical = down(dy, speed);
    if (app.ply_next_key_dir == 1) return vertical ? vertical : horizontal;
    return horizontal ? horizontal : vertical;
}

/// Both axes at once; one that is reached is done with.
std::int64_t keys_straight(GameLib& app, int speed, bool settle) {
    const Dot at = player(app);
    const auto axis = [&](std::int16_t& goal, int now, auto key) -> std::int64_t {
        if (goal == kNone) return 0;
        const std::int64_t wanted = key(goal - now, speed);
        if (!wanted && settle) goal = kNone;
        return wanted;
    };
    return axis(app.ply_next_pos_x, at.x, across) | axis(app.ply_next_pos_y, at.y, down);
}

void walk_straight(GameLib& app, std::optional<Dot> tap, std::int64_t& keys, int speed) {
    if (tap && app.ply_next_pos_wait == 0) {
        const Dot cell = {on_grid(tap->x, kCell), on_grid(tap->y, kCell)};
        set_point(app, cell.x, cell.y);
        set_goal(app, cell.x, cell.y, what_is_at(app, *tap));
    }
    if (keys) return ply_next_pos_init(app);
    keys = keys_straight(app, speed, true);
    app.ply_next_pos_key = has_target(app) ? keys : 0;
    if (!has_target(app)) set_goal(app, kNone, kNone, kTappedGround);
}

void walk_route(GameLib& app, std::optional<Dot> tap, std::int64_t& keys) {
    if (tap && app.ply_next_pos_wait != 0) {
        route_ctrl_init(app, Forget::way);
    } else if (tap && app.ply_next_pos_set_wait < 1) {
        take_tap(app, *tap);
    }
    follow_route(app);
    if (keys == 0 && app.ply_next_pos_wait == 0) {
        keys = ply_next_pos_key_get(app);
    } else if (has_target(app)) {
        ply_next_pos_init(app);
        route_ctrl_init(app, Forget::everything);
    }
    app.ply_next_pos_key = has_target(app) ? keys : 0;
}

}  // namespace

void touch_pos_chg_key(GameLib& app, std::int64_t& keys, int speed) {
    app.ply_next_pos_key = 0;
    const auto tap = tapped(app);
    if (control(app) == Control::straight) {
        walk_straight(app, tap, keys, speed);
    } else {
        walk_route(app, tap, keys);
    }
}

std::int64_t ply_next_pos_key_get(GameLib& app) {
    if (control(app) == Control::route) return key_on_route(app);
    return keys_straight(app, std::max<int>(1, app.gchr_spd[app.plyIdx]), false);
}

void ply_next_pos_init(GameLib& app) {
    forget_target(app);
    if (control(app) == Control::route) route_ctrl_init(app, Forget::way);
    gameSystem& sys = *app.sys;
    sys.m_IsMapLoopH = sys.m_IsMapLoopV = sys.m_IsMapLoopAfterH = sys.m_IsMapLoopAfterV = false;
}

bool touch_mov_cel_chk(const GameLib& app, int num) {
    return num < 2 && get(app, place::option_move_mode) == 0 && app.scr_msg_wait == 0 &&
           app.ply_next_pos_x != kNone && app.ply_next_pos_y != kNone;
}

void route_search_loop(GameLib& app, int sides, int margin) {
    if (!has_target(app)) return;
    const auto shift = [&](int size, int forwards, int backwards) {
        return sides & forwards ? size - 2 * margin : sides & backwards ? 2 * margin - size : 0;
    };
    const int dx = shift(app.scr_max_x, 1, 4), dy = shift(app.scr_max_y, 2, 8);
    const auto move = [](std::int16_t& at, int by) {
        if (at != kNone) at = static_cast<std::int16_t>(at + by);
    };
    for (auto* x : {&app.ply_next_pos_x, &app.ply_next_pos_disp_x, &app.ply_next_pos_old_x,
                    &app.ply_next_hosei_x}) {
        move(*x, dx);
    }
    for (auto* y : {&app.ply_next_pos_y, &app.ply_next_pos_disp_y, &app.ply_next_pos_old_y,
                    &app.ply_next_hosei_y}) {
        move(*y, dy);
    }
    // The rest of the way is searched from where the player is now.
    const Goal goal =
        next_map_posi_get(app, player(app), {app.ply_next_pos_disp_x, app.ply_next_pos_disp_y},
                          app.ply_next_talk_id, -1);
    if (goal.kind != Goal::Kind::set) return;
    if (const auto corner = next_map_posi_ctrl(app, player(app))) {
        set_point(app, corner->x, corner->y);
    }
}

}  // namespace seirinki
