/*
 * Applies the effects that equipment and the formation have on battlers before the first turn.
 * `PhaBtlInitKoukaChk` drives it: in a first battle each party member passes through
 * `apply_gear_effects`, then in every battle the stat theft, the formation's stat changes and the
 * weak poses follow. During one member's pass, a single `Member` goes from step to step by
 * reference, and its `wait` is the shared clock. A step that shows something starts it at the
 * current `wait` and then moves `wait` on, so the order of the calls is also the order in which
 * the player sees the effects.
 */
#include "battle/flow/opening_effects.h"

#include <algorithm>
#include <cstdlib>

#include "battle/actions/ailments.h"
#include "battle/actions/damage_requests.h"
#include "battle/actions/permanent_effects.h"
#include "battle/actions/stat_changes.h"
#include "battle/actions/status_counters.h"
#include "battle/actions/status_reset.h"
#include "battle/flow/battler_effects.h"
#include "battle/flow/battlers.h"
#include "battle/flow/enemy_areas.h"
#include "battle/flow/targets.h"
#include "battle/flow/timeline.h"
#include "battle/formations.h"
#include "battle/motions.h"
#include "common/random.h"
#include "party/equipped_gear.h"
#include "party/formations.h"
#include "party/roster.h"
#include "state/battler_flags.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

// These are frame counts added to `Member::wait`. Each one is the gap left after its kind of
// effect before the next one starts.
constexpr int kFirstWait = 35, kChangeFrames = 14, kHasteFrames = 12, kAllStatsFrames = 60;
constexpr int kUsualBuffTurns = 5, kLongBuffTurns = 10;

/// A member, and the frame at which the member's next stat change is shown.
struct Member {
    GameLib& app;
    int idx;
    // Every member starts again at the same frame, so the effects of different members run side by
    // side, while those of one member follow each other.
    int wait = kFirstWait;

    int gear_bonus(GearEffect effect) const { return soubi_kouka_chk(app, idx, effect); }

    /// Raises a stat, unless it is already at its maximum.
    void raise_stat(int stat, int amount, int turns = kUsualBuffTurns) {
        // Returning before `wait` is increased means that a missing or useless buff leaves no
        // pause. Starting at 35, two successful raises are shown at 35 and 49, and the next effect
        // starts at 63.
        if (!amount || stat_change(app, idx, stat) >= kMaxStatChange) return;
        // Equal minimum and maximum turns give the buff one fixed duration.
        BtlStatusChangeCtrl(
            app, idx,
            {.stat = stat, .amount = amount, .wait = wait, .min_turns = turns, .max_turns = turns});
        wait += kChangeFrames;
    }
};

// Moves points between two fields, so their sum stays the same. A negative amount would move
// points the other way.
void transfer(std::int16_t& from, std::int16_t& to, int amount) {
    from = static_cast<std::int16_t>(from - amount);
    to = static_cast<std::int16_t>(to + amount);
}

void prepare_revival(Member& member) {
    GameLib& app = member.app;
    // The order matters if a member has both effects: the second one overwrites the HP percentage
    // stored by the first.
    for (const GearEffect effect : {GearEffect::auto_revival, GearEffect::auto_revival_with_ep}) {
        const int hp_percent = member.gear_bonus(effect);
        if (!hp_percent) continue;
        app.btl_chr_flg[member.idx] |= battler_flag::will_revive_partly;
        app.btl_chr_rerays_value[member.idx] = hp_percent;
        if (effect == GearEffect::auto_revival_with_ep) app.mp_rereize_flg = true;
    }
}

void prepare_reflection(Member& member) {
    if (!member.gear_bonus(GearEffect::opening_mirrors)) return;
    member.app.btl_chr_flg[member.idx] |=
        battler_flag::reflects_energy | battler_flag::reflects_physical_hit;
    BtlStatusCounterSet(member.app, member.idx, counter::guard, kPermanent, kPermanent);
}

void hasten_first_turn(Member& member) {
    GameLib& app = member.app;
    int& waiting_time = app.btl_act_que_time_cnt[member.idx];
    // An immediate first turn makes any haste pointless, so the function ends here, without an
    // effect on screen and without using up `wait`.
    if (member.gear_bonus(GearEffect::immediate_first_turn)) {
        waiting_time = 0;
        return;
    }
    const int percent = member.gear_bonus(GearEffect::opening_haste);
    if (percent <= 0) return;
    // With 30 percent and an average turn length of 200, the waiting time shrinks by 60. There is
    // no lower limit here, so the result can be negative.
    waiting_time -= percent * average_turn_length(app) / 100;
    // The option only hides the display. The haste itself has already been applied, and `wait`
    // stays as it is because nothing is shown.
    if (!get(app, saved::option_battle_effects)) return;
    show_haste_effect(app, member.idx, member.wait);
    member.wait += kHasteFrames;
}

/// Converts a percentage of both defence stats into attack.
void convert_defence_to_attack(Member& member, int percent) {
    GameLib& app = member.app;
    const int i = member.idx;
    if (!percent) return;
    // The amount is worked out before `transfer` reduces the stat. DEF and MDEF are each converted
    // from their own value, and ATK receives both amounts.
    transfer(app.btl_chr_def[i], app.btl_chr_atk[i],
             nonzero_percent_of(app.btl_chr_def[i], percent));
    transfer(app.btl_chr_mdef[i], app.btl_chr_atk[i],
             nonzero_percent_of(app.btl_chr_mdef[i], percent));
}

/// Applies equipment that gives strength but costs HP.
void trade_hp_for_stats(Member& member) {
    constexpr int kMaxHpLeft = 4;
    GameLib& app = member.app;
    const int i = member.idx;
    if (member.gear_bonus(GearEffect::frailty)) {
        // Only lowers HP: 250 becomes 4, but 3 stays 3. Both HP fields are set together so that
        // they agree.
        app.btl_chr_hp[i] = app.btl_chr_hp_write[i] = std::min(app.btl_chr_hp[i], kMaxHpLeft);
    }
    const int percent = member.gear_bonus(GearEffect::opening_buff_for_hp);
    if (!percent) return;
    // The equipment's value is the percentage of HP that the member keeps.
    const int max_hp = app.btl_chr_hp_max[i];
    // The loss is measured against maximum HP, not current HP. If 120 of 400 HP are to be kept,
    // the loss is 280. It is passed on below as a negative amount.
    const int lost_hp = std::abs(max_hp - BtlHpCalc(max_hp, percent));
    BtlDamageReqCtrl(app, i,
                     {.amount = -lost_hp, .kind = damage_kind::redirected, .wait = member.wait});
    // Uses the same `wait` as the damage, so both start together and only one pause is added for
    // the pair.
    BtlAllParameterUpSet(app, i, kStatStep, member.wait);
    app.BtlInitKoukaDamFlg = true;
    member.wait += kAllStatsFrames;
}

void raise_stats(Member& member) {
    // A buff to all stats replaces everything below it, including the conversion of defence and
    // the trade of HP for stats.
    const int all = member.gear_bonus(GearEffect::opening_all_stats_buff);
    if (all) {
        BtlAllParameterUpSet(member.app, member.idx, all, member.wait);
        member.wait += kAllStatsFrames;
        return;
    }
    member.raise_stat(stat_id::agl, member.gear_bonus(GearEffect::opening_agl_buff));
    // ATK can be raised by several pieces of equipment in turn. `raise_stat` checks the limit anew
    // for each, so later ones are dropped without a pause once the maximum is reached.
    member.raise_stat(stat_id::atk, member.gear_bonus(GearEffect::opening_atk_buff));
    member.raise_stat(stat_id::atk, member.gear_bonus(GearEffect::long_opening_atk_buff),
                      kLongBuffTurns);
    member.raise_stat(stat_id::def, member.gear_bonus(GearEffect::opening_def_and_mdef_buff),
                      kPermanent);
    member.raise_stat(stat_id::mdef, member.gear_bonus(GearEffect::opening_def_and_mdef_buff),
                      kPermanent);
    member.raise_stat(stat_id::atk, member.gear_bonus(GearEffect::opening_atk_and_mnd_buff),
                      kPermanent);
    member.raise_stat(stat_id::mnd, member.gear_bonus(GearEffect::opening_atk_and_mnd_buff),
                      kPermanent);
    convert_defence_to_attack(member, member.gear_bonus(GearEffect::def_and_mdef_as_atk));
    member.raise_stat(stat_id::mnd, member.gear_bonus(GearEffect::opening_mnd_buff));
    // Comes last so that its damage and buff start after the raises above.
    trade_hp_for_stats(member);
}

void raise_neighbours(Member& member) {
    GameLib& app = member.app;
    const int amount = member.gear_bonus(GearEffect::opening_neighbour_buff);
    if (!amount) return;
    for (int neighbour = 0; neighbour < BtlPlayerMaxGet(app); ++neighbour) {
        if (!are_neighbours(app, member.idx, neighbour)) continue;
        // The neighbour borrows the wearer's clock and hands it back below, so the raises follow
        // one another. From 35, two neighbours with both stats raised use 35, 49, 63 and 77, and
        // the wearer continues at 91.
        Member other{app, neighbour, member.wait};
        other.raise_stat(stat_id::atk, amount);
        other.raise_stat(stat_id::mnd, amount);
        member.wait = other.wait;
    }
}

void raise_random_stats(Member& member) {
    constexpr int kRaisedStats = 2;
    const int steps = member.gear_bonus(GearEffect::opening_random_buffs);
    if (!steps) return;
    for (int i = 0; i < kRaisedStats; ++i) {
        const int stat = BtlRandomChgStatsGet(member.app, member.idx, StatDirection::up);
        // A negative result means that no stat could be chosen, so a further try is pointless.
        if (stat < 0) return;
        // Doesn't go through `raise_stat`, so the duration is left at the request's default
        // instead of `kUsualBuffTurns`.
        BtlStatusChangeCtrl(member.app, member.idx,
                            {.stat = stat, .amount = kStatStep * steps, .wait = member.wait});
        member.wait += kChangeFrames;
    }
}

/// Lowers a stat of an enemy. The next stat change starts a little later.
void lower_enemy_stat(Member& member, int enemy, int stat, int amount) {
    constexpr int kStaggerFrames = 12;
    if (member.app.btl_chr_hp[enemy] > 0) {
        BtlStatusChangeCtrl(
            member.app, enemy,
            {.stat = stat, .amount = -amount, .wait = member.wait, .shows_miss = false});
    }
    // Moves on for a fallen enemy as well, so the rhythm depends only on the number of calls.
    // Three enemies starting at 35 get 35, 47 and 59.
    member.wait += kStaggerFrames;
}

/// Applies equipment that lowers ATK, DEF or MND of all enemies.
void weaken_enemies_at_start(Member& member) {
    struct Weakening {
        GearEffect effect;
        int stat;
    };
    constexpr Weakening kWeakenings[] = {{GearEffect::opening_enemy_atk_debuff, stat_id::atk},
                                         {GearEffect::opening_enemy_def_debuff, stat_id::def},
                                         {GearEffect::opening_enemy_mnd_debuff, stat_id::mnd}};
    const GameLib& app = member.app;
    // The outer loop runs over the stats, so all enemies are done with one stat before the next
    // begins. Enemies occupy the indices from `btl_ply_max` up to, but not including,
    // `btl_chr_max`.
    for (const auto [effect, stat] : kWeakenings) {
        const int amount = member.gear_bonus(effect);
        if (!amount) continue;
        for (int enemy = app.btl_ply_max; enemy < app.btl_chr_max; ++enemy)
            lower_enemy_stat(member, enemy, stat, amount);
    }
}

/// Applies equipment that may lower the AGL of each enemy.
void slow_enemies_at_start(Member& member) {
    constexpr int kChance = 50;
    GameLib& app = member.app;
    // The equipment's value only switches the effect on. The amount is always one `kStatStep`.
    if (!member.gear_bonus(GearEffect::opening_enemy_agl_debuff)) return;
    for (int enemy = app.btl_ply_max; enemy < app.btl_chr_max; ++enemy) {
        // Each enemy gets its own roll, and remainders from 0 to 49 succeed. An enemy that is
        // spared takes no time on the clock.
        if (srnd(app) % 100 < kChance) lower_enemy_stat(member, enemy, stat_id::agl, kStatStep);
    }
}

void apply_gear_effects(GameLib& app, int idx) {
    constexpr bool kAtStart = true;
    constexpr int kAlways = 100;  // chance in percent
    BtlJyouchuuKoukaChk(app, idx, kAtStart);
    Member member{app, idx};
    prepare_revival(member);
    prepare_reflection(member);
    hasten_first_turn(member);
    raise_stats(member);
    if (const int amount = member.gear_bonus(GearEffect::opening_self_debuff)) {
        BtlAllParameterDownSet(app, idx, amount, kAlways, member.wait);
        member.wait += kAllStatsFrames;
    }
    if (member.gear_bonus(GearEffect::permanent_mark)) {
        mark_as_permanent_target(app, idx);
        member.wait += kChangeFrames;
    }
    raise_neighbours(member);
    raise_random_stats(member);
    weaken_enemies_at_start(member);
    slow_enemies_at_start(member);
    // Whoever wears the equipment, there is just one flag, and `try_first_turn_action` later uses
    // it up for the hero alone.
    if (member.gear_bonus(GearEffect::opening_hero_extra_action))
        app.soubi_first_turn_act_two_flg = true;
    if (const int gauge = member.gear_bonus(GearEffect::opening_gauge)) BtlBpAdd(app, idx, gauge);
    const bool is_in_front = app.btl_chr_area[idx] < kPartyColumns;
    if (is_in_front && member.gear_bonus(GearEffect::damage_reduction_for_rows_behind))
        app.ForwardSoubiFlg = true;
}

/// Applies equipment that transfers a percentage of every enemy's stats to the wearer.
void steal_enemy_stats(GameLib& app, int idx) {
    const int percent = soubi_kouka_chk(app, idx, GearEffect::opening_stat_steal);
    if (!percent) return;
    for (int enemy = app.btl_ply_max; enemy < app.btl_chr_max; ++enemy) {
        // The percentage is taken of `btl_chr_atk`, but the points move between the `btl_chr_atk3`
        // fields. This function never writes the fields it measures, so an earlier transfer here
        // doesn't shrink a later one. The other stats work the same way.
        transfer(app.btl_chr_atk3[enemy], app.btl_chr_atk3[idx],
                 nonzero_percent_of(app.btl_chr_atk[enemy], percent));
        // Negative DEF is left alone, since a negative amount would reverse the transfer.
        if (app.btl_chr_def[enemy] >= 0) {
            transfer(app.btl_chr_def3[enemy], app.btl_chr_def3[idx],
                     nonzero_percent_of(app.btl_chr_def[enemy], percent));
        }
        transfer(app.btl_chr_mnd3[enemy], app.btl_chr_mnd3[idx],
                 nonzero_percent_of(app.btl_chr_mnd[enemy], percent));
        transfer(app.btl_chr_mdef3[enemy], app.btl_chr_mdef3[idx],
                 nonzero_percent_of(app.btl_chr_mdef[enemy], percent));
        transfer(app.btl_chr_agl3[enemy], app.btl_chr_agl3[idx],
                 nonzero_percent_of(app.btl_chr_agl[enemy], percent));
    }
}

bool looks_weak(const GameLib& app, int idx) {
    const int hp = app.btl_chr_hp[idx];
    // The division rounds down and the comparison is strict: with 250 maximum HP, 49 counts as
    // weak and 50 doesn't. A battler with 0 HP can only qualify through an ailment.
    return (app.btl_chr_stat[idx] & ailment::common_ailments) ||
           (hp > 0 && hp < app.btl_chr_hp_max[idx] / 5);
}

void start_weak_poses(GameLib& app) {
    for (int idx = 0; idx < BtlPlayerMaxGet(app); ++idx) {
        if (looks_weak(app, idx)) app.sys->stage.animate_party(app, idx, party_motion::weak);
    }
}

/// Paralyses a random battler of the party at the start, which is the price of the formation
/// `energy_line`.
void apply_formation_penalty(GameLib& app) {
    // The penalty applies only to a full party.
    if (app.player_max < kPartyBattlers || Formation{app.btl_jinkei_type} != Formation::energy_line)
        return;
    const int idx = BtlRandomChrGet(app, BattleSide::party);
    // A negative index means that no battler could be picked.
    if (idx >= 0) BtlBadStatusSet(app, idx, ailment_id::paralysis, {.wait = kFirstWait});
}

}  // namespace

void PhaBtlInitKoukaChk(GameLib& app) {
    const bool is_first_battle = !app.btl_mayose_next_btl_flg;
    // Must be cleared before the equipment is checked, because `apply_gear_effects` only ever sets
    // it. Otherwise an unused extra action would carry over from an earlier battle.
    app.soubi_first_turn_act_two_flg = false;
    BtlStatChgEfeReqFlgReset(app);
    const int members = BtlPlayerMaxGet(app);
    if (is_first_battle) {
        for (int idx = 0; idx < members; ++idx) apply_gear_effects(app, idx);
    }
    // A separate loop, so every member's own effects have been applied before the first theft.
    for (int idx = 0; idx < members; ++idx) steal_enemy_stats(app, idx);
    if (is_first_battle) apply_formation_penalty(app);
    JinkeiParaChangeSet(app, kAllPartyBattlers);
    BtlStatChgEfeReqFlgReset(app);  // so that the first turn can show these effects again
    // Runs after the steps that change HP, so that a member whom `frailty` has just cut to 4 HP is
    // judged by the new value.
    start_weak_poses(app);
}

}  // namespace seirinki
