#include <algorithm>
#include <cstdlib>
#include <optional>

#include "common/easing.h"
#include "field/actors/behaviour.h"
#include "field/actors/character_table.h"
#include "field/actors/collisions.h"
#include "field/actors/crossings.h"
#include "field/actors/events.h"
#include "field/actors/move_slots.h"
#include "field/actors/steps.h"
#include "field/actors/talk.h"
#include "field/actors/tap_walk.h"
#include "field/actors/terrain.h"
#include "input/keys.h"
#include "menu/walk_mode.h"
#include "party/gold_and_statistics.h"
#include "script/field_lock.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

constexpr int kMinDiagonalSpeed = kSubpixels * 3 / 4;

constexpr int sign(int value) { return (value > 0) - (value < 0); }

/// The player's exact position, in 1/65536 pixels.
PixelPosition exact_position(const GameLib& app, int num) {
    return {app.ply_fmov_x[num], app.ply_fmov_y[num]};
}

/// Returns the speed along each axis. On diagonals it is three quarters of the normal speed.
int exact_speed(const GameLib& app, int speed, PixelPosition remaining) {
    const int exact = speed * kSubpixels;
    if (remaining.x == 0 || remaining.y == 0 || app.chg_key_flg != 0) return exact;
    return std::max(exact / 4 * 3, kMinDiagonalSpeed);
}

/// Resets the number of steps since the last slippery ground if there is slippery ground ahead.
void update_steps_since_slippery_ground(GameLib& app, int num, PixelPosition at) {
    if (terrain_bound(app, kSlipperyGround) < 1) return;
    const int terrain = terrain_ahead(app, num, at.x, at.y, app.ply_fmov_muki[num]);
    if (is_slippery(app, terrain)) app.not_srip_cnt = 0;
}

/// Returns the facing in which the player still wants to walk, from the keys or the route to a
/// tapped place, or -1 if there is none. Keys end the walk to a tapped place.
int update_wanted_direction(GameLib& app, int num) {
    if (has_flags(app, num, character_flag::knocked_back)) return -1;
    const bool has_keys = uses_pad(app) || (app.joy & kDirections);
    if (!has_keys) return key_vect_get(app, ply_next_pos_key_get(app));
    ply_next_pos_init(app);
    return key_vect_get(app, app.joy);
}

int snap_ahead(int value, int direction, int unit) {
    if (direction == 0) return value;
    return direction > 0 ? (value + unit - 1) / unit * unit : round_down(value, unit);
}

/// Handles an event ahead. Returns true if it stops the player in front of it.
bool handle_event_ahead(GameLib& app, int num, PixelPosition at, int facing) {
    const int event = talk_chk(app, num, at.x, at.y, facing, TalkTarget::ground_events);
    if (event < 0) {
        app.bk_talk_id = -1;
        app.makParCnt = 0;
        return false;
    }
    if (app.gchr_move_type[event] == movement::contact_event) return true;
    set(app, saved::event_initiator, app.plyIdx);
    return Scr_event_go_chk_sub(app, event, EventMode::check_only);
}

/// Makes `goal` the target of the next step of a walk that continues. `next` is where the
/// player will be a frame later.
void extend_walk(GameLib& app, int num, PixelPosition goal, PixelPosition next) {
    const PixelPosition exact = exact_position(app, num);
    app.gchr_x[num] = static_cast<std::int16_t>(exact.x / kSubpixels);
    app.gchr_y[num] = static_cast<std::int16_t>(exact.y / kSubpixels);
    set_target(app, num, goal);
    app.player_walk_end_flg &= ~walk_flag::arrived;
    update_steps_since_slippery_ground(app, num, next);
}

/// Continues the walk past its target if the direction stays the same, so that the player doesn't
/// pause between two steps. Returns no value if the player doesn't want to continue in this
/// direction. If something is in the way, returns `stopped` or `arrived`.
std::optional<MoveProgress> continue_walk(GameLib& app, int num, PixelPosition moved) {
    const int unit = step_length(app), facing = app.ply_fmov_muki[num];
    if (unit == 0 || update_wanted_direction(app, num) != facing) return std::nullopt;
    // If this step has also moved the player sideways, onto the grid, end the walk here. Continuing
    // such a move isn't safe, because no collision test has been made for it.
    const Direction direction = direction_of(facing);
    if ((moved.x && sign(moved.x) != direction.x) || (moved.y && sign(moved.y) != direction.y))
        return std::nullopt;
    const PixelPosition exact = exact_position(app, num);
    const PixelPosition next = {snap_ahead((exact.x + moved.x) / kSubpixels, moved.x, unit),
                                snap_ahead((exact.y + moved.y) / kSubpixels, moved.y, unit)};
    if (handle_event_ahead(app, num, next, facing)) return MoveProgress::stopped;
    const int terrain = terrain_ahead(app, num, next.x, next.y, facing);
    if (terrain >= 0 && terrain_bound(app, kSea) > 0 && terrain <= terrain_bound(app, kSea))
        return MoveProgress::stopped;
    const PixelPosition goal = {snap_ahead(exact.x / kSubpixels, moved.x, unit),
                                snap_ahead(exact.y / kSubpixels, moved.y, unit)};
    const int terrain_beyond =
        mov_hit_chk(app, num, next.x, next.y, facing, CollisionTest::check_only);
    if (is_blocked(app, terrain_beyond) ||
        is_blocked(app, mov_hit_chk(app, num, goal.x, goal.y, facing))) {
        return MoveProgress::arrived;
    }
    extend_walk(app, num, goal, next);
    return MoveProgress::moving;
}

MoveProgress end_step(GameLib& app, int num, Arrival arrival, PixelPosition moved) {
    app.player_walk_end_flg |= walk_flag::arrived;
    if (!is_scene_running(app)) app.dmg_yuka_chk = 1;  // a damaging floor can hurt the party here
    const PixelPosition goal = target_of(app, num), exact = exact_position(app, num);
    if (exact != PixelPosition{goal.x * kSubpixels, goal.y * kSubpixels}) {
        const std::optional<MoveProgress> progress = continue_walk(app, num, moved);
        if (progress == MoveProgress::moving) return *progress;
        // The walk ends, so the exact position goes back to the target.
        app.ply_fmov_x[num] = app.gchr_x[num] * kSubpixels;
        app.ply_fmov_y[num] = app.gchr_y[num] * kSubpixels;
        if (progress) return *progress;
    }
    if (arrival == Arrival::resets_slip) {
        update_steps_since_slippery_ground(app, num, position_of(app, num));
    }
    return MoveProgress::arrived;
}

/// Moves the player by one frame. Its exact position goes past the target by up to a whole step,
/// except on a route to a tapped place. The position at which it is drawn never does.
MoveProgress advance_player(GameLib& app, int num, int speed, Arrival arrival) {
    const PixelPosition goal = target_of(app, num), exact = exact_position(app, num);
    const PixelPosition remaining = {goal.x * kSubpixels - exact.x, goal.y * kSubpixels - exact.y};
    const int max_step = exact_speed(app, speed, remaining);
    const auto step_to_target = [&](int distance) {
        return std::clamp(distance, -max_step, max_step);
    };
    const auto exact_step = [&](int distance, int route_target) {
        const bool follows_route = taps_find_routes(app) && route_target != -1;
        return follows_route ? step_to_target(distance) : sign(distance) * max_step;
    };
    const PixelPosition moved = {exact_step(remaining.x, app.ply_next_pos_x),
                                 exact_step(remaining.y, app.ply_next_pos_y)};
    const PixelPosition displayed = {exact.x + step_to_target(remaining.x),
                                     exact.y + step_to_target(remaining.y)};
    app.ply_fmov_x[num] += moved.x;
    app.ply_fmov_y[num] += moved.y;
    app.gchr_x[num] = static_cast<std::int16_t>(displayed.x / kSubpixels);
    app.gchr_y[num] = static_cast<std::int16_t>(displayed.y / kSubpixels);
    if (displayed != PixelPosition{goal.x * kSubpixels, goal.y * kSubpixels}) {
        update_steps_since_slippery_ground(app, num, position_of(app, num));
        return MoveProgress::moving;
    }
    if (arrival == Arrival::exact) {
        app.ply_fmov_x[num] = displayed.x;
        app.ply_fmov_y[num] = displayed.y;
    }
    if (app.chg_key_flg) app.chg_key_flgw = -1;
    return end_step(app, num, arrival, moved);
}

/// Moves a character by one frame, in whole pixels.
MoveProgress advance_linearly(GameLib& app, int num, int speed) {
    const PixelPosition goal = target_of(app, num);
    const auto limited_step = [&](int distance) {
        return static_cast<std::int16_t>(std::clamp(distance, -speed, speed));
    };
    app.gchr_x[num] += limited_step(goal.x - app.gchr_x[num]);
    app.gchr_y[num] += limited_step(goal.y - app.gchr_y[num]);
    if (is_player_slot(num)) {
        app.ply_fmov_x[num] = app.gchr_x[num] * kSubpixels;
        app.ply_fmov_y[num] = app.gchr_y[num] * kSubpixels;
    }
    return has_arrived(app, num) ? MoveProgress::arrived : MoveProgress::moving;
}

/// Returns how much of a scripted move is complete, from 0 to 1, with the move's easing applied.
float eased_progress(const GameLib& app, int num) {
    const auto duration = static_cast<float>(app.gchr_curve_time[num]);
    const float fraction = std::min(1.0F, static_cast<float>(app.gchr_curve_count[num]) / duration);
    switch (app.gchr_curve_mode[num]) {
        case kEaseInOut:
            return Easing::SineInOut(fraction, 1, 0, 1);
        case kEaseIn:
            return Easing::SineIn(fraction, 1, 0, 1);
        case kEaseOut:
            return Easing::SineOut(fraction, 1, 0, 1);
        default:
            return fraction;
    }
}

/// Moves a character by one frame along a scripted path. Scripts can request moves that start and
/// end slowly. If the player skips the scene, the character reaches its target at once.
MoveProgress advance_on_path(GameLib& app, int num, const MoveSlot& slot) {
    const PixelPosition goal = target_of(app, num);
    if (is_path_skipped(app, slot)) {
        set_character_position(app, num, goal.x, goal.y);
        return MoveProgress::arrived;
    }
    if (!get(app, saved::eased_character_moves))
        return advance_linearly(app, num, app.gchr_spd[num]);
    ++app.gchr_curve_count[num];
    const float progress = eased_progress(app, num);
    const auto interpolate = [&](int from, int to) {
        return from + static_cast<int>(static_cast<float>(to - from) * progress);
    };
    set_character_position(app, num, interpolate(app.gchr_start_x[num], goal.x),
                           interpolate(app.gchr_start_y[num], goal.y));
    set_target(app, num, goal);
    return has_arrived(app, num) ? MoveProgress::arrived : MoveProgress::moving;
}

/// Whether a pushed block doesn't move by itself in this frame, because `push_block` has just moved
/// it. Also counts down the number of such frames.
bool skip_pushed_frame(GameLib& app, int num) {
    if (num != app.pshChr || app.gchr_think_cnt[num] == 0) return false;
    --app.gchr_think_cnt[num];
    return true;
}

}  // namespace

MoveProgress gctrl_gchr_move_add_sub(GameLib& app, int num, Arrival arrival) {
    int speed = app.gchr_spd[num];
    if (is_player_slot(num) && app.ply_spd_chg[num]) speed = app.ply_spd_chg[num];
    if (skip_pushed_frame(app, num)) return MoveProgress::moving;
    if (num != app.plyIdx || !is_player_slot(num)) return advance_linearly(app, num, speed);
    constexpr int kTurnsAtOnceFrames = 2;  // a player who is walking turns without losing a frame
    app.sys->player_old_mov = kTurnsAtOnceFrames;
    return advance_player(app, num, speed, arrival);
}

MoveProgress gchr_move_add(GameLib& app, int num) {
    if (skip_pushed_frame(app, num)) return MoveProgress::moving;
    const MoveSlot* slot = move_chr_chk(app, num);
    const MoveProgress result = slot && !has_arrived(app, num)
                                    ? advance_on_path(app, num, *slot)
                                    : advance_linearly(app, num, app.gchr_spd[num]);
    if (num == app.plyIdx && result == MoveProgress::arrived)
        app.player_walk_end_flg |= walk_flag::arrived;
    return result;
}

}  // namespace seirinki
