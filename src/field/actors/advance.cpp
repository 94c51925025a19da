#include <algorithm>
#include <cstdlib>
#include <optional>

#include "common/easing.h"
#include "field/actors/behaviour.h"
#include "field/actors/character_table.h"
#include "field/actors/crossings.h"
#include "field/actors/events.h"
#include "field/actors/hits.h"
#include "field/actors/land.h"
#include "field/actors/move_slots.h"
#include "field/actors/steps.h"
#include "field/actors/talk.h"
#include "field/actors/tap_walk.h"
#include "input/keys.h"
#include "party/counters.h"
#include "script/field_lock.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

constexpr int kThreeQuarters = 0xc000;

constexpr int sign(int value) { return (value > 0) - (value < 0); }

/// The player's exact position, in 1/65536 pixels.
Dot fine_place(const GameLib& app, int num) { return {app.ply_fmov_x[num], app.ply_fmov_y[num]}; }
Dot target(const GameLib& app, int num) { return {app.gchr_object_x[num], app.gchr_object_y[num]}; }

/// Returns the speed along each axis. On diagonals it is three quarters of the normal speed.
int fine_speed(const GameLib& app, int speed, Dot left) {
    const int fine = speed * kFixed;
    if (left.x == 0 || left.y == 0 || app.chg_key_flg != 0) return fine;
    return std::max(fine / 4 * 3, kThreeQuarters);
}

/// Resets the number of steps since the last slippery ground if there is slippery ground ahead.
void note_slippery_ground(GameLib& app, int num, Dot at) {
    if (bound(app, kCounter) < 1) return;
    const int rank = land_ahead(app, num, at.x, at.y, app.ply_fmov_muki[num]);
    if (rank > bound(app, kSea) && rank <= bound(app, kCounter)) app.not_srip_cnt = 0;
}

/// Returns the facing in which the player still wants to walk, from the keys or the route to a
/// tapped place, or -1 if there is none.
int wanted_direction(GameLib& app, int num) {
    if (has(app, num, flag::knocked_back)) return -1;
    const bool keys = get(app, place::option_move_mode) > 1 || (app.joy & kDirections);
    if (!keys) return key_vect_get(app, ply_next_pos_key_get(app));
    ply_next_pos_init(app);
    return key_vect_get(app, app.joy);
}

int snap_ahead(int value, int way, int unit) {
    if (way == 0) return value;
    return way > 0 ? (value + unit - 1) / unit * unit : on_grid(value, unit);
}

/// Whether an event ahead stops the player in front of it.
bool event_stops(GameLib& app, int num, Dot at, int facing) {
    const int event = talk_chk(app, num, at.x, at.y, facing, TalkTo::things);
    if (event < 0) {
        app.bk_talk_id = -1;
        app.makParCnt = 0;
        return false;
    }
    if (app.gchr_move_type[event] == movement::meets) return true;
    set(app, place::event_causer, app.plyIdx);
    return Scr_event_go_chk_sub(app, event, EventStart::ask);
}

/// Continues the walk past its target if the direction stays the same, so that the player doesn't
/// pause between two steps. Returns no value if the player doesn't want to continue in this
/// direction. If something is in the way, returns `stopped` or `arrived`.
std::optional<Advance> walk_on(GameLib& app, int num, Dot moved) {
    const int unit = step_length(app), facing = app.ply_fmov_muki[num];
    if (unit == 0 || wanted_direction(app, num) != facing) return std::nullopt;
    // If this step has also moved the player sideways, onto the grid, end the walk here. Continuing
    // such a move isn't safe, because no collision test has been made for it.
    const Step way = step_towards(facing);
    if ((moved.x && sign(moved.x) != way.x) || (moved.y && sign(moved.y) != way.y))
        return std::nullopt;
    const Dot fine = fine_place(app, num);
    const Dot next = {snap_ahead((fine.x + moved.x) / kFixed, moved.x, unit),
                      snap_ahead((fine.y + moved.y) / kFixed, moved.y, unit)};
    if (event_stops(app, num, next, facing)) return Advance::stopped;
    const int land = land_ahead(app, num, next.x, next.y, facing);
    if (land >= 0 && bound(app, kSea) > 0 && land <= bound(app, kSea)) return Advance::stopped;
    const Dot goal = {snap_ahead(fine.x / kFixed, moved.x, unit),
                      snap_ahead(fine.y / kFixed, moved.y, unit)};
    const int beyond = mov_hit_chk(app, num, next.x, next.y, facing, Test::question);
    if (blocked(app, beyond) || blocked(app, mov_hit_chk(app, num, goal.x, goal.y, facing))) {
        return Advance::arrived;
    }
    app.gchr_x[num] = static_cast<std::int16_t>(fine.x / kFixed);
    app.gchr_y[num] = static_cast<std::int16_t>(fine.y / kFixed);
    app.gchr_object_x[num] = static_cast<std::int16_t>(goal.x);
    app.gchr_object_y[num] = static_cast<std::int16_t>(goal.y);
    app.player_walk_end_flg &= ~4;
    note_slippery_ground(app, num, next);
    return Advance::going;
}

Advance end_step(GameLib& app, int num, Arrival arrival, Dot moved) {
    app.player_walk_end_flg |= 4;
    if (!scene_runs(app)) app.dmg_yuka_chk = 1;
    const Dot goal = target(app, num), fine = fine_place(app, num);
    if (fine != Dot{goal.x * kFixed, goal.y * kFixed}) {
        const auto on = walk_on(app, num, moved);
        if (on && *on == Advance::going) return *on;
        app.ply_fmov_x[num] = app.gchr_x[num] * kFixed;
        app.ply_fmov_y[num] = app.gchr_y[num] * kFixed;
        if (on) return *on;
    }
    if (arrival == Arrival::resets_slip) {
        note_slippery_ground(app, num, {app.gchr_x[num], app.gchr_y[num]});
    }
    return Advance::arrived;
}

/// Moves the player by one frame. Its exact position may go past the target, but the position at
/// which it is drawn may not.
Advance advance_player(GameLib& app, int num, int speed, Arrival arrival) {
    const Dot goal = target(app, num), fine = fine_place(app, num);
    const Dot left = {goal.x * kFixed - fine.x, goal.y * kFixed - fine.y};
    const int most = fine_speed(app, speed, left);
    const bool tapped = get(app, place::option_move_mode) == 0;
    const auto part = [&](int way, int tap) {
        return tapped && tap != -1 && std::abs(way) < most ? way : sign(way) * most;
    };
    const Dot moved = {part(left.x, app.ply_next_pos_x), part(left.y, app.ply_next_pos_y)};
    const Dot drawn = {fine.x + sign(left.x) * std::min(std::abs(left.x), most),
                       fine.y + sign(left.y) * std::min(std::abs(left.y), most)};
    app.ply_fmov_x[num] += moved.x;
    app.ply_fmov_y[num] += moved.y;
    app.gchr_x[num] = static_cast<std::int16_t>(drawn.x / kFixed);
    app.gchr_y[num] = static_cast<std::int16_t>(drawn.y / kFixed);
    if (drawn != Dot{goal.x * kFixed, goal.y * kFixed}) {
        note_slippery_ground(app, num, {app.gchr_x[num], app.gchr_y[num]});
        return Advance::going;
    }
    if (arrival == Arrival::on_the_dot) {
        app.ply_fmov_x[num] = drawn.x;
        app.ply_fmov_y[num] = drawn.y;
    }
    if (app.chg_key_flg) app.chg_key_flgw = -1;
    return end_step(app, num, arrival, moved);
}

/// Moves a character by one frame, in whole pixels.
Advance advance_plainly(GameLib& app, int num, int speed) {
    const Dot goal = target(app, num);
    const auto part = [&](int way) {
        return static_cast<std::int16_t>(std::clamp(way, -speed, speed));
    };
    app.gchr_x[num] += part(goal.x - app.gchr_x[num]);
    app.gchr_y[num] += part(goal.y - app.gchr_y[num]);
    if (num < 2) {
        app.ply_fmov_x[num] = app.gchr_x[num] * kFixed;
        app.ply_fmov_y[num] = app.gchr_y[num] * kFixed;
    }
    return arrived(app, num) ? Advance::arrived : Advance::going;
}

/// Returns how much of a scripted move is complete, from 0 to 1, with the move's easing applied.
float eased(const GameLib& app, int num) {
    const auto time = static_cast<float>(app.gchr_curve_time[num]);
    const float at = std::min(1.0F, static_cast<float>(app.gchr_curve_count[num]) / time);
    switch (app.gchr_curve_mode[num]) {
        case 5:
            return Easing::SineInOut(at, 1, 0, 1);
        case 6:
            return Easing::SineIn(at, 1, 0, 1);
        case 7:
            return Easing::SineOut(at, 1, 0, 1);
        default:
            return at;
    }
}

/// Moves a character by one frame along a scripted path. Scripts can request moves that start and
/// end slowly. If the player skips the scene, the character reaches its target at once.
Advance advance_by_script(GameLib& app, int num, const MoveSlot& slot) {
    const Dot goal = target(app, num);
    if (hurries(app, slot)) {
        move_character(app, num, goal.x, goal.y);
        return Advance::arrived;
    }
    if (!get(app, place::curved_moves)) return advance_plainly(app, num, app.gchr_spd[num]);
    ++app.gchr_curve_count[num];
    const float part = eased(app, num);
    const auto between = [&](int from, int to) {
        return from + static_cast<int>(static_cast<float>(to - from) * part);
    };
    move_character(app, num, between(app.gchr_start_x[num], goal.x),
                   between(app.gchr_start_y[num], goal.y));
    app.gchr_object_x[num] = static_cast<std::int16_t>(goal.x);
    app.gchr_object_y[num] = static_cast<std::int16_t>(goal.y);
    return arrived(app, num) ? Advance::arrived : Advance::going;
}

/// Whether a pushed block doesn't move by itself in this frame, because `push_block` has just moved
/// it. Also counts down the number of such frames.
bool waits(GameLib& app, int num) {
    if (num != app.pshChr || app.gchr_think_cnt[num] == 0) return false;
    --app.gchr_think_cnt[num];
    return true;
}

}  // namespace

Advance gctrl_gchr_move_add_sub(GameLib& app, int num, Arrival arrival) {
    int speed = app.gchr_spd[num];
    if (num < 2 && app.ply_spd_chg[num]) speed = app.ply_spd_chg[num];
    if (waits(app, num)) return Advance::going;
    if (num != app.plyIdx || num > 1) return advance_plainly(app, num, speed);
    app.sys->player_old_mov = 2;
    return advance_player(app, num, speed, arrival);
}

Advance gchr_move_add(GameLib& app, int num) {
    if (waits(app, num)) return Advance::going;
    const MoveSlot* slot = move_chr_chk(app, num);
    const Advance result = slot && !arrived(app, num)
                               ? advance_by_script(app, num, *slot)
                               : advance_plainly(app, num, app.gchr_spd[num]);
    if (num == app.plyIdx && result == Advance::arrived) app.player_walk_end_flg |= 4;
    return result;
}

}  // namespace seirinki
