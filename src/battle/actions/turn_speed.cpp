/*
 * Changes how long battlers wait for their next turn, where a smaller counter means an earlier
 * turn. The same small helpers serve two groups of callers: functions that change the running
 * battle and announce it, and functions that change a given timeline silently. Because both share
 * the arithmetic, a change to a helper affects predictions and real moves alike.
 */
#include "battle/actions/turn_speed.h"

#include <algorithm>
#include <cstdint>

#include "battle/actions/skill_properties.h"
#include "battle/flow/battler_effects.h"
#include "battle/flow/battlers.h"
#include "battle/flow/messages.h"
#include "battle/flow/timeline.h"
#include "data/tables/skills.h"
#include "messages/battle.h"
#include "state/battler_flags.h"
#include "state/game_lib.h"

namespace seirinki {
namespace {

constexpr int kTurnMessageFrames = 45;  ///< frames for which the messages are shown
constexpr int kNextTurn = -1;           ///< waiting time of a battler that acts before all others

int percent_of_turn(const GameLib& app, int percent) {
    // Widened to 64 bits before multiplying, then cut to a whole number: 30 percent of a turn of
    // 250 is 75.
    return static_cast<int>(std::int64_t{average_turn_length(app)} * percent / 100);
}

void advance_turn(const GameLib& app, Timeline& timeline, int idx, int percent) {
    int& turn_counter = timeline.btl_act_que_time_cnt[idx];
    // Stops at 0, so a speed-up alone can't reach `kNextTurn`. With a turn of 200, 30 percent
    // takes a counter of 40 to 0, not to -20.
    turn_counter = std::max(0, turn_counter - percent_of_turn(app, percent));
}

/// Returns the number by which delays of a battler are divided. Bosses and enemy variants are
/// delayed less.
int delay_divisor(const GameLib& app, int idx) {
    constexpr int kVariants = battler_flag2::large_variant | battler_flag2::rapid_variant;
    const bool is_boss = !IsBtlChr(app, idx) && !app.normalBtlMode;
    // The boss case is decided first, so a boss that is also a variant gets 4; the two divisors
    // don't combine.
    if (is_boss) return 4;
    return app.btl_chr_flg2[idx] & kVariants ? 2 : 1;
}

void delay_turn(const GameLib& app, Timeline& timeline, int idx, const TurnDelay& delay) {
    int& turn_counter = timeline.btl_act_que_time_cnt[idx];
    // Without this exit, the `min` below would pull a counter above the limit back down and bring
    // the turn forward. For an amount and limit of 200, a counter of 50 becomes 200 normally and
    // 100 for a boss.
    if (turn_counter >= delay.limit) return;
    const int divisor = delay.ignores_boss_resistance ? 1 : delay_divisor(app, idx);
    turn_counter = std::min(turn_counter + delay.amount / divisor, delay.limit);
}

TurnDelay percentage_delay(const GameLib& app, int percent) {
    return {.amount = percent_of_turn(app, percent), .limit = average_turn_length(app)};
}

/// Returns the parameter of one of a skill's two effects: a percentage of a turn.
int turn_percent(int skill, SkillCode effect) {
    const SkillRow row = skill_row(skill);
    // Falls back to the second parameter without comparing the second effect, so `effect` must be
    // one that the skill has.
    return row.effect1 == effect ? row.param1 : row.param2;
}

TurnDelay skill_delay(const GameLib& app, int skill) {
    constexpr int kPercentage = 97, kThreeTurns = 98, kHalfTurn = 99;
    const SkillRow row = skill_row(skill);
    const int turn = average_turn_length(app), variant = row.param3;
    if (variant == kPercentage)
        return percentage_delay(app, turn_percent(skill, SkillCode::turn_delay));
    if (variant == kThreeTurns) return {.amount = 3 * turn, .limit = 3 * turn};
    // With a turn of 200, this gives an amount of 100 or 200, both limited to 200. The percentage
    // and three-turn variants are settled above, even for a push.
    const bool is_half_turn = variant == kHalfTurn || row.effect1 == SkillCode::push;
    return {.amount = is_half_turn ? turn / 2 : turn, .limit = turn};
}

/// Whether a skill makes the battler act next. Some skills only do so if the battler has to wait
/// for half a turn or less.
bool gives_next_turn(const GameLib& app, const Timeline& timeline, int idx, int skill) {
    constexpr int kOnlyWhenNear = 1;
    // Here `power` serves as a condition code. If it is 1 and a turn lasts 200, a counter of 100
    // qualifies and 101 doesn't.
    return skill_row(skill).power != kOnlyWhenNear ||
           timeline.btl_act_que_time_cnt[idx] <= average_turn_length(app) / 2;
}

void announce_earlier_turn(GameLib& app, int idx) {
    BtlMessageReq(app, message::turn_comes_sooner, {}, kTurnMessageFrames);
    show_haste_effect(app, idx);
}

void announce_later_turn(GameLib& app, int idx) {
    const bool party = IsBtlChr(app, idx);
    BtlMessageReq(app, party ? message::own_turn_comes_later : message::turn_put_off, {},
                  kTurnMessageFrames);
    // The flag is still unset for the first delay and set for later ones, so only the first effect
    // is primary until the flag is cleared elsewhere.
    show_battler_effect(app, kEffectDelayed, idx, {.is_secondary = app.chienEfeReqFlg});
    app.chienEfeReqFlg = true;
}

}  // namespace

void BtlKasokuSet(GameLib& app, int idx, int percent) {
    advance_turn(app, current_timeline(app), idx, percent);
    announce_earlier_turn(app, idx);
}

void BtlQuickSet(GameLib& app, int idx) {
    app.btl_act_que_time_cnt[idx] = kNextTurn;
    announce_earlier_turn(app, idx);
    app.btl_chr_flg[idx] |= battler_flag::acts_next;
}

void give_quick_turn(GameLib& app, int idx) {
    if (IsBtlActiveChr(app, idx)) {
        // The acting battler's counter is left alone and nothing is announced; the flag alone
        // records the extra turn.
        app.two_active_flg_renzoku = true;
    } else {
        BtlQuickSet(app, idx);
    }
}

void BtlKouchokuSet(GameLib& app, int idx, const TurnDelay& delay) {
    delay_turn(app, current_timeline(app), idx, delay);
    announce_later_turn(app, idx);
}

void BtlSoubiKouchokuSet(GameLib& app, int idx, int percent) {
    BtlKouchokuSet(app, idx, percentage_delay(app, percent));
}

void BtlBreakKouchokuSet(GameLib& app, int idx) {
    const int two_turns = 2 * average_turn_length(app);
    // Amount and limit are equal, so any shorter wait ends at exactly two turns: with a turn of
    // 200, a counter of 50 becomes 400, not 450.
    BtlKouchokuSet(app, idx,
                   {.amount = two_turns, .limit = two_turns, .ignores_boss_resistance = true});
}

void BtlSkillKasokuSet(GameLib& app, int idx, int skill, SkillCode effect) {
    BtlKasokuSet(app, idx, turn_percent(skill, effect));
}

void BtlSkillQuickSet(GameLib& app, int idx, int skill) {
    if (gives_next_turn(app, current_timeline(app), idx, skill)) BtlQuickSet(app, idx);
}

void BtlSkillKouchokuSet(GameLib& app, int idx, int skill) {
    BtlKouchokuSet(app, idx, skill_delay(app, skill));
}

void delay_by_gear(const GameLib& app, Timeline& timeline, int idx, int percent) {
    delay_turn(app, timeline, idx, percentage_delay(app, percent));
}

// Follows the same rules as the `BtlSkill` functions above, but changes only `timeline`. Any code
// other than a delay or an immediate turn is treated as a percentage speed-up, so callers must
// pass only codes that move turns.
void move_turn_by_skill(const GameLib& app, Timeline& timeline, int idx, int skill,
                        SkillCode effect) {
    if (effect == SkillCode::turn_delay) {
        delay_turn(app, timeline, idx, skill_delay(app, skill));
    } else if (effect != SkillCode::immediate_turn) {
        advance_turn(app, timeline, idx, turn_percent(skill, effect));
    } else if (gives_next_turn(app, timeline, idx, skill)) {
        timeline.btl_act_que_time_cnt[idx] = kNextTurn;
    }
}

}  // namespace seirinki
