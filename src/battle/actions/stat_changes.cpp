/*
 * Keeps each timed stat change in three places that belong together: a signed percentage, a raised
 * or lowered bit in `btl_chr_stat`, and a turn counter. A request goes through
 * `BtlStatusChangeCtrl`, which checks for protection, may reverse the direction, and then has the
 * change applied, timed and shown. The functions that change several stats call it once per stat
 * and stagger the waits. `attack_hit_flg` carries the outcome between these steps: it is cleared
 * at the start of a request, set once a percentage has really moved, and then decides between a
 * marker and a miss. The queries at the end read the percentages and bits without changing them.
 */
#include "battle/actions/stat_changes.h"

#include <algorithm>
#include <cstdlib>

#include "battle/actions/damage.h"
#include "battle/actions/damage_requests.h"
#include "battle/actions/status_counters.h"
#include "battle/actions/turn_speed.h"
#include "battle/flow/battler_effects.h"
#include "battle/flow/battlers.h"
#include "common/random.h"
#include "data/tables/ailments.h"
#include "party/equipped_gear.h"
#include "state/battler_flags.h"
#include "state/game_lib.h"

namespace seirinki {

// Indexed by `stat_id`, so the order has to match that enum, as in the two field tables below.
const int kStatCounters[stat_id::count] = {counter::agl, counter::atk, counter::def, counter::mnd,
                                           counter::mdef};

namespace {

using StatField = Array<std::int16_t, 15> GameLib::*;
// The percentages that run out with a counter. `set_stat_change` keeps them in step with the bits
// in `btl_chr_stat`.
constexpr StatField kTimedChanges[stat_id::count] = {
    &GameLib::btl_chr_add_agl, &GameLib::btl_chr_add_str, &GameLib::btl_chr_add_def,
    &GameLib::btl_chr_add_mnd, &GameLib::btl_chr_add_mdef};
// Added on top by `total_stat_change`. The limit of 30 %, the counters and the resets in this code
// don't apply to these values.
constexpr StatField kLastingChanges[stat_id::count] = {
    &GameLib::btl_chr_add_agl2, &GameLib::btl_chr_add_str2, &GameLib::btl_chr_add_def2,
    &GameLib::btl_chr_add_mnd2, &GameLib::btl_chr_add_mdef2};
/// Random changes and changes of all stats leave out MDEF, the last stat. `kMaxTries` limits the
/// attempts to pick a random stat.
constexpr int kStatCountWithoutMdef = 4, kMaxTries = 101;

/// Returns the effective change of a stat, in percent. The change of MND is added to that of MDEF,
/// up to a total of 30 %.
int effective_stat_change(const GameLib& app, int idx, int stat) {
    const int change = stat_change(app, idx, stat);
    if (stat != stat_id::mdef) return change;
    // With MDEF at +15 and MND at +30, the sum of 45 is cut to 30. With MDEF at +15 and MND at
    // -15, the two cancel out to 0.
    return std::clamp(change + stat_change(app, idx, stat_id::mnd), -kMaxStatChange,
                      +kMaxStatChange);
}

// Reads the equipment of the battler who acts, not of the one whose stat changes.
int actor_gear_bonus(GameLib& app, GearEffect effect) {
    return soubi_kouka_chk(app, acting_battler(app), effect);
}

// Checks the change in the direction that was requested, before any reversal. Lowering can be
// refused by a random roll in `IsStatusNonDown`, so two calls with the same arguments can differ;
// call this once per change. The checks for summoned and metal battlers, evasion and energy
// immunity also refuse raises.
bool prevents_change(GameLib& app, int idx, const StatChange& change) {
    const bool lowers = change.amount < 0;
    if (lowers && IsStatusNonDown(app, idx)) return true;
    if (is_summoned(app, idx) || is_metal(app, idx)) return true;
    if (app.atk_kaihi_flg || app.btl_kouka_mukou[idx]) return true;
    const bool is_energy = app.btl_com_dat == command::energy_skill;
    if (is_energy && (app.btl_chr_flg3[idx] & battler_flag3::energy_immune)) return true;
    const bool is_defence = change.stat == stat_id::def || change.stat == stat_id::mdef;
    return lowers && is_defence &&
           soubi_kouka_chk(app, idx, GearEffect::protected_def_and_mdef_buff);
}

/// Prolongs a stat change if the acting battler's equipment has this effect: by a number of turns
/// for a lowered stat, and by a percentage for a raised one.
void prolong_change(GameLib& app, StatChange& change) {
    // `kPermanent` is a special value that other code compares against, so adding turns to it
    // would turn a lasting change into a timed one.
    if (change.max_turns == kPermanent) return;
    if (change.amount < 0) {
        const int extra_turns = actor_gear_bonus(app, GearEffect::ailment_and_debuff_duration);
        change.min_turns += extra_turns;
        change.max_turns += extra_turns;
    } else {
        const int extra_percent = actor_gear_bonus(app, GearEffect::buff_duration);
        // The division drops fractions: 5 turns with a bonus of 50 % become 5 + 2 = 7, and with a
        // bonus of 10 % they stay 5.
        change.min_turns += change.min_turns * extra_percent / 100;
        change.max_turns += change.max_turns * extra_percent / 100;
    }
}

/// Limits the duration of a lowered stat to 4 turns for enemies in battles started by the story.
void shorten_for_bosses(GameLib& app, int idx, int counter) {
    constexpr std::int8_t kMaxTurns = 4;
    if (app.normalBtlMode || !IsBtlEnemy(app, idx)) return;
    auto& start = app.btl_stat_chk_start_cnt[idx][counter];
    auto& end = app.btl_stat_chk_max_cnt[idx][counter];
    // Edits the stored limits in place, so this has to run after `BtlStatusCounterSet`, which
    // overwrites both. Limits of 4 turns or less stay as they are.
    start = std::min(start, kMaxTurns);
    end = std::min(end, kMaxTurns);
}

/// Shows the effect for raised or lowered stats, once per battler until `BtlStatChgEfeReqFlgReset`
/// is called.
void show_change_effect(GameLib& app, int idx, bool lowers, int wait) {
    constexpr int kRaisedEffect = 493, kLoweredEffect = kEffectWeakened, kSurpriseFrames = 90;
    // Raised and lowered stats have separate entries, so one battler can show both effects. An
    // effect that is skipped because the battler will be defeated isn't recorded as shown.
    bool& shown = app.btl_stat_chg_efe_req_flg[idx][lowers];
    if (shown || (lowers && will_be_defeated(app, idx))) return;
    const bool is_surprise_shown = app.sensei_msg_wait > 0;
    // While the surprise message is up, its 90 frames replace the requested wait instead of being
    // added to it.
    show_battler_effect(app, lowers ? kLoweredEffect : kRaisedEffect, idx,
                        {.wait = is_surprise_shown ? kSurpriseFrames : wait});
    shown = true;
}

/// Changes a stat and starts its counter. Returns by how much the stat was raised, or 0 if it was
/// lowered or is already at its limit.
int apply_change(GameLib& app, int idx, const StatChange& change, int wait) {
    const bool lowers = change.amount < 0;
    const int current = stat_change(app, idx, change.stat);
    // The limit cuts off the excess: +15 raised by 30 ends at +30, and the function returns 15. A
    // raise can also just cancel a lowered stat, such as -15 raised by 15, which ends at 0.
    const int result = lowers ? std::max(current + change.amount, -kMaxStatChange)
                              : std::min(current + change.amount, +kMaxStatChange);
    const bool has_changed = lowers ? result < current : result > current;
    // At the limit, nothing is touched, so repeating a change doesn't restart its counter. An
    // amount of 0 also ends here. `attack_hit_flg` keeps the false that `BtlStatusChangeCtrl` has
    // set.
    if (!has_changed) return 0;
    set_stat_change(app, idx, change.stat, result);
    app.attack_hit_flg = true;
    const int counter = kStatCounters[change.stat];
    BtlStatusCounterSet(app, idx, counter, change.min_turns, change.max_turns);
    // Lowering a stat from +30 by 15 leaves it raised at +15. Its duration then isn't limited for
    // bosses.
    if (lowers && result < 0) shorten_for_bosses(app, idx, counter);
    // A lowered stat shows its effect even if the marker is turned off.
    if (lowers || change.shows_marker) show_change_effect(app, idx, lowers, wait);
    return lowers ? 0 : result - current;
}

/// Changes a stat, unless it is already at its limit, and shows the change. Some equipment gives a
/// quick turn to a battler whose MND reaches its maximum.
void apply_and_show_change(GameLib& app, int idx, StatChange change, int wait) {
    constexpr int kStatMarkerFrames = 28;
    // Has to come before `apply_change`, which hands the turns to the counter. A lowering that
    // equipment has reversed already has a positive amount here, so it is prolonged as a raise.
    prolong_change(app, change);
    const int raise = apply_change(app, idx, change, wait);
    if (app.attack_hit_flg && change.shows_marker) {
        const int first_marker =
            change.amount > 0 ? damage_kind::raised_stat_marker : damage_kind::lowered_stat_marker;
        BtlDamageReqCtrl(
            app, idx,
            {.kind = first_marker + change.stat, .frames = kStatMarkerFrames, .wait = wait});
    }
    // `raise` is 0 if MND was already at its maximum, so the quick turn is given for reaching 30
    // %, not for each further attempt to raise it.
    const bool has_reached_max_mnd =
        raise && change.stat == stat_id::mnd && app.btl_chr_add_mnd[idx] == kMaxStatChange;
    if (has_reached_max_mnd &&
        soubi_kouka_chk(app, idx, GearEffect::immediate_turn_at_max_mnd_buff))
        give_quick_turn(app, idx);
}

/// Returns how often a stat counts that has changed by `amount` in the counted direction.
int change_count(int amount, CountedChanges counted) {
    // Callers that count lowered stats pass the negated change, so a positive amount means the
    // counted direction. When counting ranks, 30 gives 2 and anything from 1 to 29 gives 1.
    if (amount <= 0) return 0;
    const bool has_two_ranks = amount == kMaxStatChange;
    return counted == CountedChanges::ranks && has_two_ranks ? 2 : 1;
}

}  // namespace

int stat_change(const GameLib& app, int idx, int stat) { return (app.*kTimedChanges[stat])[idx]; }

int total_stat_change(const GameLib& app, int idx, int stat) {
    // The lasting part is added after the limit, so the total can go beyond 30 %: +30 timed and
    // +10 lasting give 40.
    return effective_stat_change(app, idx, stat) + (app.*kLastingChanges[stat])[idx];
}

int stat_change_flags(int stat) {
    return GDAT::stat_up_flg_list[stat] | GDAT::stat_down_flg_list[stat];
}

void set_stat_change(GameLib& app, int idx, int stat, int percent) {
    (app.*kTimedChanges[stat])[idx] = static_cast<std::int16_t>(percent);
    int& status = app.btl_chr_stat[idx];
    // Clears both bits first, so that a stat is never marked as raised and lowered at once, and a
    // percentage of 0 leaves neither. The counter isn't touched here.
    status &= ~stat_change_flags(stat);
    if (percent > 0) status |= GDAT::stat_up_flg_list[stat];
    if (percent < 0) status |= GDAT::stat_down_flg_list[stat];
}

void reset_stat_changes(GameLib& app, int idx, int bits) {
    for (int stat = 0; stat < stat_id::count; ++stat) {
        // Either bit of a stat is enough to reset it, whichever direction its change has. Callers
        // that want to remove one direction have to check that first.
        if (bits & stat_change_flags(stat)) (app.*kTimedChanges[stat])[idx] = 0;
    }
}

bool IsStatusNonDown(GameLib& app, int idx) {
    if (!IsBtlPlayer(app, idx)) return false;
    // Full immunity skips the roll. Otherwise a resistance of 30 prevents the change for rolls
    // from 0 to 29, and a resistance of 0 never does.
    return soubi_kouka_chk(app, idx, GearEffect::debuff_immunity) ||
           srnd(app) % 100 < soubi_kouka_chk(app, idx, GearEffect::debuff_resistance);
}

bool BtlStatusChangeCtrl(GameLib& app, int idx, const StatChange& requested) {
    constexpr int kAfterDamageFrames = 20;
    StatChange change = requested;
    const int wait = change.wait + (app.isBtlDamageReq ? kAfterDamageFrames : 0);
    // Must be cleared before anything else, because `apply_change` only ever sets it to true and
    // the checks below rely on it.
    app.attack_hit_flg = false;
    if (!prevents_change(app, idx, change)) {
        // Reversal comes after the protection check, so a wearer who is protected from the
        // lowering doesn't get the raise either. A reversed change that fails at the upper limit
        // shows no miss, because its amount is now positive.
        if (change.amount < 0 && soubi_kouka_chk(app, idx, GearEffect::debuff_reversal)) {
            change.amount = -change.amount;
        }
        apply_and_show_change(app, idx, change, wait);
        if (app.attack_hit_flg) return change.shows_marker;
    }
    // Only show a miss if the stat couldn't be lowered.
    const bool shows_miss = change.amount <= 0 && change.shows_marker && change.shows_miss;
    if (!shows_miss) return false;
    MissDrawRequest(app, idx, wait);
    return true;
}

void BtlAllParameterUpSet(GameLib& app, int idx, int amount, int wait) {
    for (int stat = 0; stat < kStatCountWithoutMdef; ++stat) {
        // Each stat has a fixed time slot, even if an earlier one shows nothing: with a wait of 0,
        // they start at frames 0, 14, 28 and 42.
        BtlStatusChangeCtrl(
            app, idx, {.stat = stat, .amount = amount, .wait = wait + stat * kStatChangeFrames});
    }
}

int BtlAllParameterDownSet(GameLib& app, int idx, int amount, int chance, int wait, bool shows_miss,
                           bool shows_marker) {
    // One roll decides for all stats together. If it fails, `attack_hit_flg` keeps its earlier
    // value.
    if (srnd(app) % 100 >= chance) return 0;
    int shown_count = 0;
    constexpr int kOnlyAgl = 1;  // the first stat
    const int stat_count = shows_marker ? kStatCountWithoutMdef : kOnlyAgl;
    for (int stat = 0; stat < stat_count; ++stat) {
        // Only changes that show something take up a time slot, so there are no gaps: if ATK shows
        // nothing, DEF follows 14 frames after AGL. A miss counts as shown, too.
        shown_count += BtlStatusChangeCtrl(app, idx,
                                           {.stat = stat,
                                            .amount = -amount,
                                            .wait = wait + shown_count * kStatChangeFrames,
                                            .shows_marker = shows_marker,
                                            .shows_miss = shows_miss});
    }
    // Each call above overwrites the flag, so without this it would tell the outcome of the last
    // stat alone.
    if (shows_marker) app.attack_hit_flg = true;
    return shown_count;
}

void BtlRandParameterDownSet(GameLib& app, int idx, int amount, int chance, int wait,
                             bool shows_miss) {
    if (srnd(app) % 100 >= chance) return;
    BtlStatusChangeCtrl(app, idx,
                        {.stat = srnd(app) % kStatCountWithoutMdef,
                         .amount = amount,
                         .wait = wait,
                         .shows_miss = shows_miss});
    // Marks the action as a hit once the roll has succeeded, even if the stat itself couldn't
    // change.
    app.attack_hit_flg = true;
}

void BtlAllParameterRanUpSet(GameLib& app, int idx, int wait) {
    constexpr int kRaiseChance = 66;
    int amounts[kStatCountWithoutMdef];
    for (int& amount : amounts) {
        amount = 0;
        // Each stat is rolled separately, so it is possible that none is picked. Without the
        // doubling equipment, a stat has a chance of 34 % to stay as it is, and 33 % each for +15
        // and +30.
        if (srnd(app) % 100 >= kRaiseChance) continue;
        const bool one_step =
            srnd(app) % 100 < 50 && !actor_gear_bonus(app, GearEffect::buff_doubling);
        amount = one_step ? kStatStep : kMaxStatChange;
    }
    for (int stat = 0; stat < kStatCountWithoutMdef; ++stat) {
        // Stats that weren't picked are skipped before the wait is advanced, so they leave no
        // pause.
        if (!amounts[stat]) continue;
        BtlStatusChangeCtrl(app, idx, {.stat = stat, .amount = amounts[stat], .wait = wait});
        wait += kStatChangeFrames;
    }
}

void BtlAllParameterRanDownSet(GameLib& app, int idx, int wait) {
    int amounts[kStatCountWithoutMdef];
    for (int& amount : amounts) {
        // Equipment of the acting battler can rule out the single step, so that all four amounts
        // become -30.
        const bool one_step =
            srnd(app) % 100 < 50 && !actor_gear_bonus(app, GearEffect::debuff_doubling);
        amount = one_step ? -kStatStep : -kMaxStatChange;
    }
    for (int stat = 0; stat < kStatCountWithoutMdef; ++stat, wait += kStatChangeFrames) {
        BtlStatusChangeCtrl(app, idx, {.stat = stat, .amount = amounts[stat], .wait = wait});
    }
}

int rolled_stat_count(int roll, std::initializer_list<int> thresholds) {
    // With thresholds of 50 and 80, a roll of 49 gives 1, a roll of 50 gives 2 and a roll of 80
    // gives 3. The order of the thresholds doesn't matter.
    return 1 + static_cast<int>(std::ranges::count_if(
                   thresholds, [&](int threshold) { return roll >= threshold; }));
}

// Picks by repeated random draws, which gives each candidate the same chance. Callers have to
// handle -1 before they use the result as a stat.
int BtlRandomChgStatsGet(GameLib& app, int idx, StatDirection direction) {
    const bool lowers = direction == StatDirection::down;
    const auto can_change = [&](int stat) {
        const int current = stat_change(app, idx, stat);
        return lowers ? current > -kMaxStatChange : current < kMaxStatChange;
    };
    const auto is_candidate = [&](int stat) {
        return can_change(stat) &&
               (direction != StatDirection::up_this_turn || !app.turn_stat_up_flg[stat]);
    };
    bool any = false;
    for (int stat = 0; stat < kStatCountWithoutMdef; ++stat) any |= can_change(stat);
    // Avoids the 101 draws if all four stats are at their limit.
    if (!any) return -1;
    // There may still be no candidate, because some stats were already raised this turn.
    for (int i = 0; i < kMaxTries; ++i) {
        const int stat = srnd(app) % kStatCountWithoutMdef;
        if (is_candidate(stat)) return stat;
    }
    return -1;
}

int GetStatusUpAllNum(const GameLib& app, int idx, CountedChanges counted) {
    int count = 0;
    for (int stat = 0; stat < stat_id::count; ++stat) {
        count += change_count(effective_stat_change(app, idx, stat), counted);
    }
    return count;
}

int GetStatusDownAllNum(const GameLib& app, int idx, CountedChanges counted) {
    int count = 0;
    for (int stat = 0; stat < stat_id::count; ++stat) {
        // Negated so that lowered stats become positive for `change_count`. A lowered MDEF that a
        // raised MND makes up for isn't counted.
        count += change_count(-effective_stat_change(app, idx, stat), counted);
    }
    return count;
}

bool IsStatusAllRankChk(const GameLib& app, int idx) {
    constexpr int kRanksPerStat = kMaxStatChange / kStatStep;
    // Needs 2 ranks for each of 5 stats, so 10. MDEF counts with the share from MND: with the
    // other four at +30, an MDEF of 0 is enough, but at -15 it yields one rank and the total is 9.
    return GetStatusUpAllNum(app, idx, CountedChanges::ranks) == kRanksPerStat * stat_id::count;
}

bool StatusDownMaxChk(const GameLib& app, int idx) {
    for (int stat = 0; stat < stat_id::count; ++stat) {
        const int current = stat_change(app, idx, stat);
        // Looks for a stat strictly between 0 and -30, such as -15. Stats that aren't lowered at
        // all don't count, although they could be lowered as well.
        if (current < 0 && current > -kMaxStatChange) return true;
    }
    return false;
}

bool IsBtlAllStatusDown(const GameLib& app, int idx) {
    for (int stat = 0; stat < stat_id::count; ++stat) {
        if (!(app.btl_chr_stat[idx] & GDAT::stat_down_flg_list[stat])) return false;
        if (stat == stat_id::mdef) continue;  // it only has to be lowered, by any amount
        if (stat_change(app, idx, stat) != -kMaxStatChange) return false;
    }
    return true;
}

void BtlBadStatusClear(GameLib& app, int idx) {
    for (int stat = 0; stat < stat_id::count; ++stat) {
        // The sign check keeps the percentages of raised stats, whose bits also stay set.
        if (stat_change(app, idx, stat) < 0) (app.*kTimedChanges[stat])[idx] = 0;
        app.btl_chr_stat[idx] &= ~GDAT::stat_down_flg_list[stat];
    }
}

void BtlStatUpDelete(GameLib& app, int idx) {
    for (int stat = 0; stat < kStatCountWithoutMdef; ++stat) {
        const int flag = GDAT::stat_up_flg_list[stat];
        // This check protects lowered stats: `reset_stat_changes` accepts either bit, so without
        // it the raised bit would also reset a negative percentage.
        if (!(app.btl_chr_stat[idx] & flag)) continue;
        app.btl_chr_stat[idx] &= ~flag;
        reset_stat_changes(app, idx, flag);
        reset_counter(app, idx, kStatCounters[stat]);
    }
}

}  // namespace seirinki
