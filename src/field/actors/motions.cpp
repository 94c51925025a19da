/*
 * Runs animations on the spot from small counters in per-character arrays, which
 * `update_animations` advances by one frame per call. A nonzero counter or kind, or a goal other
 * than -1, marks an animation as running. `is_animating` tests these marks, and `stop_animations`
 * clears them. Spins and hops share `gchr_rot_add_frame` and `gchr_rot_add_frame_add`, so a change
 * to one can affect the other.
 */
#include "field/actors/motions.h"

#include <algorithm>
#include <cstdlib>
#include <utility>

#include "data/engine/actors.h"
#include "field/actors/character_table.h"
#include "field/actors/floating.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

constexpr int kNoTurn = -1;
/// While a character hops, `gchr_muki_cnt` contains how many steps it has turned (fewer than a
/// whole turn), and this flag if it is back on the ground but still turning.
constexpr int kHopFinishedFlag = 0x10, kTurnedSteps = 0xf;

int facing_count(const GameLib& app, int num) { return IsChrVec8(app.gchr_image_num[num]) ? 8 : 4; }

void turn(GameLib& app, int num, int steps) {
    turn_character(app, num, GetMukiHokan(app, num, app.gchr_muki[num], steps));
}

// Works in even frames. The count drops when the character moves aside, not when it returns: from
// 3, it goes aside at 2, back, aside at 1, back, and stays in place at 0. So a count of 3 gives
// two visible shifts.
void update_shiver(GameLib& app, int num) {
    std::int8_t& remaining = app.gchr_add_pru_cnt[num];
    if (remaining == 0 || has_flags(app, num, character_flag::shivers) || app.sysTim % 2) return;
    const bool is_shifted = app.gchr_add_pru[num] != 0;
    if (!is_shifted) --remaining;
    app.gchr_add_pru[num] = !is_shifted && remaining ? kShiverOffset : 0;
}

/// Values of `gchr_rot_add`: how a character spins on the spot. It turns until it is back at its
/// initial facing, or endlessly.
enum Spin : int {
    // The order matters: `update_spin` treats the values up to `kCounterClockwise` as spins that
    // end.
    kNoSpin,
    kClockwise,
    kCounterClockwise,
    kEndlessClockwise,
    kEndlessCounterClockwise
};

/// Runs a spin on the spot.
void update_spin(GameLib& app, int num) {
    const int spin = app.gchr_rot_add[num];
    // Characters with four facings turn half as often, so that a whole turn takes the same time.
    const bool skips_frame = facing_count(app, num) == 4 && app.sysTim % 2 != 0;
    if (spin == kNoSpin || skips_frame) return;
    std::int8_t &wait = app.gchr_rot_add_frame[num], &elapsed = app.gchr_rot_add_frame_add[num];
    // With a wait of 2, the character turns in every second call that gets here. With a wait of 0,
    // `elapsed` stays 0 and it turns in each of them.
    if (wait) ++elapsed;
    if (elapsed < wait) return;
    elapsed = 0;
    turn(app, num, spin == kClockwise || spin == kEndlessClockwise ? -1 : 1);
    if (app.gchr_muki[num] != app.gchr_rot_muki[num]) return;
    // The count holds the extra turns: 2 gives three whole turns, 0 gives one. An endless spin
    // uses the count up and then just goes on.
    if (app.gchr_rot_add_cnt[num] >= 1) {
        --app.gchr_rot_add_cnt[num];
    } else if (spin <= kCounterClockwise) {
        app.gchr_rot_add[num] = kNoSpin;
        wait = 0;
    }
}

/// Rotates the picture itself, by quarter turns.
void update_rotation(GameLib& app, int num) {
    if (app.gchr_ang_idx[num] == 0) return;
    if (app.gchr_ang_wait_cnt[num] > 0) {
        --app.gchr_ang_wait_cnt[num];
        return;
    }
    app.gchr_ang_wait_cnt[num] = app.gchr_ang_wait[num];
    // Three quarters forwards equal one backwards: from 0, the angle goes 3, 2, 1, 0.
    const int quarter_turns = app.gchr_ang_idx[num] == kRotatesForwards ? 1 : 3;
    app.gchr_ang[num] = static_cast<std::int8_t>((app.gchr_ang[num] + quarter_turns) & 3);
    const bool is_turn_complete = app.gchr_ang[num] == 0;
    if (!is_turn_complete) return;
    --app.gchr_ang_cnt[num];
    if (app.gchr_ang_cnt[num] < 1) app.gchr_ang_idx[num] = 0;
}

void update_slow_turn(GameLib& app, int num) {
    const int goal = app.gchr_object_muki[num];
    if (goal == kNoTurn) return;
    if (app.gchr_object_muki_cnt[num] < app.gchr_object_muki_wait[num]) {
        ++app.gchr_object_muki_cnt[num];
        return;
    }
    app.gchr_object_muki_cnt[num] = 0;
    turn(app, num, app.gchr_object_muki_add[num]);
    // Tests for equality, so the goal must be reachable in steps of `gchr_object_muki_add`.
    // `SetMukiHokan` checks this before it sets a goal.
    if (app.gchr_muki[num] == goal) app.gchr_object_muki[num] = kNoTurn;
}

void update_look_around(GameLib& app, int num) {
    if (app.gchr_furu_cnt[num] <= 0) return;
    if (!IsChangeFuruMuki(app, num)) {
        ++app.gchr_furu_wait_cnt[num];
        return;
    }
    const int front = app.gchr_furu_muki[num];
    std::int8_t& glance = app.gchr_furu_idx[num];
    app.gchr_furu_wait_cnt[num] = 0;
    ++glance;
    if (!IsFuruEnd(glance)) return turn_character(app, num, GetFuruMuki(app, num, front, glance));
    glance = 0;
    --app.gchr_furu_cnt[num];
    // After the last round, the character faces `front` again; otherwise the next round begins at
    // once with its first glance.
    const bool looks_around_again = app.gchr_furu_cnt[num] > 0;
    turn_character(app, num, looks_around_again ? GetFuruMuki(app, num, front, glance) : front);
}

/// Ends a hop on the ground, or starts the next one. For a character that floats, `ground` is the
/// height at which it floats.
void finish_hop(GameLib& app, int num, int ground) {
    int &code = app.gchr_old_z[num], &turns = app.gchr_muki_cnt[num];
    int& upward_speed = app.gchr_object_z[num];
    const int initial_speed = app.gchr_make_z[num], turned_steps = turns & kTurnedSteps;
    const bool is_turned_away = turned_steps % facing_count(app, num) != 0;
    app.gchr_z[num] = ground;
    // The last digit counts down to 1, not 0: code 33 becomes 32, then 31, and the third landing
    // ends the hops.
    if (hops_left(code) > 1) {
        upward_speed = initial_speed;
        --code;
    } else if (is_turned_away) {
        // The character stays on the ground and continues to turn until it is back at its initial
        // facing.
        upward_speed = initial_speed;
        turns = turned_steps | kHopFinishedFlag;
        // No hops are left, but the code still contains the kind. A kind above 0 therefore keeps
        // `is_hopping` true, and `update_hop` goes on turning the character.
        code = hop_code(hop_kind(code), 0);
    } else {
        code = app.gchr_rot_add_frame_add[num] = 0;
    }
}

void turn_during_hop(GameLib& app, int num, int direction) {
    turn(app, num, direction);
    int& turns = app.gchr_muki_cnt[num];
    // Wraps to 0 after a whole turn, for example from 3 to 0 with four facings. This tells
    // `finish_hop` that the initial facing is back.
    const int turned_steps = ((turns & kTurnedSteps) + 1) % facing_count(app, num);
    turns = (turns & kHopFinishedFlag) | turned_steps;
}

/// Runs one frame of a hop. `gchr_bef_z` is the direction in which the character spins meanwhile.
void update_hop(GameLib& app, int num) {
    if (app.gchr_pyon_wait[num] >= 1) {
        --app.gchr_pyon_wait[num];
        return;
    }
    app.gchr_pyon_wait[num] = app.gchr_pyon_wait_add[num];
    std::int8_t& frame = app.gchr_rot_add_frame_add[num];
    const bool advances = frame == 0;  // only once every `gchr_rot_add_frame` frames
    ++frame;
    if (frame >= app.gchr_rot_add_frame[num]) frame = 0;
    if (!advances) return;
    const int spin = app.gchr_bef_z[num];
    // Turns before the landing test, because `finish_hop` needs the current number of turned
    // steps.
    if (spin != kNoSpin) turn_during_hop(app, num, spin == kClockwise ? -1 : 1);
    const bool is_in_air = app.gchr_muki_cnt[num] < kHopFinishedFlag;
    if (is_in_air) {
        const int hops = app.gchr_old_z[num];  // see `hop_code`
        int& upward_speed = app.gchr_object_z[num];
        // Gravity applies before the move. With a speed of 6 and a gravity of 2, the height goes
        // 4, 6, 6, 4, 0, so the fifth step lands.
        upward_speed -= SYSDAT::pyon_spd_tbl[hop_kind(hops)].gravity;
        app.gchr_z[num] += upward_speed;
    }
    const int ground = IsEnableGchrFloating(app, num) ? GetHeightGchrFloating(app, num) : 0;
    if (app.gchr_z[num] <= ground) finish_hop(app, num, ground);
}

void update_rise(GameLib& app, int num) {
    int& remaining = app.gchr_add_z[num];
    if (remaining == 0) return;
    const int speed = app.gchr_add_zspd[num];
    const bool leads_away = (speed > 0) != (remaining > 0);
    // Without a usable speed, the whole distance is covered at once. Otherwise the last step is
    // shortened: a rise of 10 at speed 4 moves 4, 4 and 2.
    const bool arrives = speed == 0 || leads_away || std::abs(speed) > std::abs(remaining);
    const int distance = arrives ? remaining : speed;
    app.gchr_z[num] += distance;
    remaining -= distance;
}

bool is_hopping(const GameLib& app, int num) {
    return app.gchr_old_z[num] != 0 && !has_flags(app, num, character_flag::jumps);
}

}  // namespace

void turn_character(GameLib& app, int num, int facing) {
    app.gchr_muki[num] = static_cast<std::int8_t>(facing);
    if (app.gchr_talk_flg[num] != -1) app.gchr_talk_flg[num] = app.gchr_muki[num];
    gctrl_play_muki_set(app, num);
}

void start_hops(GameLib& app, int num, int times) {
    constexpr int kHighHop = 3;
    if (num < 0 || num >= kFieldCharacters) return;
    // `times` must stay below 10, because 10 would carry into the kind: 10 * 3 + 10 reads as kind
    // 4 with no hops left.
    app.gchr_old_z[num] = hop_code(kHighHop, times);
    app.gchr_make_z[num] = app.gchr_object_z[num] = SYSDAT::pyon_spd_tbl[kHighHop].speed;
    app.gchr_bef_z[num] = 0;
    app.gchr_rot_add_frame[num] = 1;
    app.gchr_rot_add_frame_add[num] = 0;
    // Also clears `kHopFinishedFlag`, which a finished hop can leave behind and which would keep
    // the character on the ground.
    app.gchr_muki_cnt[num] = 0;
}

bool is_animating(const GameLib& app, int num) {
    const bool is_shivering =
        app.gchr_add_pru_cnt[num] != 0 && !has_flags(app, num, character_flag::shivers);
    return is_hopping(app, num) || is_shivering || app.gchr_rot_add[num] || app.gchr_ang_idx[num] ||
           app.gchr_add_z[num] || app.gchr_object_muki[num] != kNoTurn ||
           app.gchr_furu_cnt[num] > 0;
}

void stop_animations(GameLib& app, int num) {
    if (!is_animating(app, num)) return;
    if (!has_flags(app, num, character_flag::shivers))
        app.gchr_add_pru[num] = app.gchr_add_pru_cnt[num] = 0;
    if (app.gchr_ang_idx[num]) app.gchr_ang[num] = app.gchr_ang_idx[num] = 0;
    if (is_hopping(app, num)) {
        app.gchr_z[num] = IsEnableGchrFloating(app, num) ? GetHeightGchrFloating(app, num) : 0;
        app.gchr_old_z[num] = 0;
    }
    // A rise is completed rather than dropped. This must follow the hop's return to the ground,
    // which would overwrite the added distance.
    app.gchr_z[num] += std::exchange(app.gchr_add_z[num], 0);
    app.gchr_rot_add[num] = app.gchr_rot_add_frame[num] = app.gchr_rot_add_frame_add[num] = 0;
    app.gchr_object_muki[num] = kNoTurn;
    app.gchr_furu_cnt[num] = 0;
}

void update_animations(GameLib& app, int num) {
    update_shiver(app, num);
    update_spin(app, num);
    update_rotation(app, num);
    update_slow_turn(app, num);
    update_look_around(app, num);
    // A rise waits while the character hops, because landing sets the height to the ground.
    if (is_hopping(app, num)) {
        update_hop(app, num);
    } else {
        update_rise(app, num);
    }
}

bool SetMukiHokan(GameLib& app, int num, int facing, int wait, int direction) {
    const int total = facing_count(app, num);
    int forwards = 0;
    // Counts the forward steps to the facing. Reaching `total` means that no step leads there.
    while (forwards < total && GetMukiHokan(app, num, app.gchr_muki[num], forwards) != facing) {
        ++forwards;
    }
    if (forwards == 0 || forwards == total) return false;
    // With eight facings, 6 steps forwards equal 2 backwards, so it turns backwards. At 4 steps
    // either way, it turns forwards.
    if (direction == 0) direction = forwards <= total - forwards ? 1 : -1;
    const int steps = direction > 0 ? forwards : total - forwards;
    if (steps < 2 && wait < 1) return false;
    if (wait == 0) {  // the first step takes no time
        turn(app, num, direction);
        wait = 1;
    }
    app.gchr_object_muki[num] = static_cast<std::int16_t>(facing);
    app.gchr_object_muki_add[num] = static_cast<std::int16_t>(direction);
    constexpr int kFramesPerWait = 3;
    // Has to fit in 8 bits, so `wait` can be at most 42: 3 * 42 = 126.
    app.gchr_object_muki_wait[num] = static_cast<std::int8_t>(kFramesPerWait * wait);
    app.gchr_object_muki_cnt[num] = 0;
    return true;
}

}  // namespace seirinki
