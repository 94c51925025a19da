/*
 * Decides whether a battler can use a skill right now. `IsBtlSkillUseOK` runs a chain of checks
 * and stops at the first failure, so their order determines which reason the player sees. A
 * failing check may leave a reason in `skl_use_err_code`, which `take_refusal_message` later turns
 * into text and clears. `IsBtlSelectSkillUse` puts the rules for the acting battler's choice in
 * front of this chain and passes in the battler's current EP and gauge.
 */
#include "battle/actions/skill_use.h"

#include <algorithm>
#include <utility>

#include "battle/actions/ailments.h"
#include "battle/actions/drain.h"
#include "battle/actions/living_battlers.h"
#include "battle/actions/skill_properties.h"
#include "battle/flow/battlers.h"
#include "battle/flow/enemies.h"
#include "battle/flow/enemy_areas.h"
#include "battle/flow/targets.h"
#include "data/tables/skills.h"
#include "data/texts/interface.h"
#include "party/roster.h"
#include "party/skills.h"
#include "state/battler_flags.h"
#include "state/game_lib.h"

namespace seirinki {
namespace {

// Used both to demand a healthy user and to find something that can be transferred.
constexpr int kCurableStates = ailment::common_ailments | ailment::lowered_stats;

/// Stores why the skill can't be used, and returns false.
bool refuse_skill(GameLib& app, int reason) {
    // Returning false allows `condition || refuse_skill(...)`: the reason is stored only if the
    // condition fails.
    app.skl_use_err_code = reason;
    return false;
}

/// Whether `fits` returns true for any living battler from `first` up to, but not including, `end`.
template <class Fits>
bool any_living(const GameLib& app, int first, int end, Fits fits) {
    // An empty range gives false. `fits` is never called for defeated battlers.
    for (int idx = first; idx < end; ++idx) {
        if (app.btl_chr_hp_write[idx] > 0 && fits(idx)) return true;
    }
    return false;
}
template <class Fits>
bool any_member(const GameLib& app, Fits fits) {
    // The party's side fills the indices from 0 and enemies follow directly: with `btl_ply_max` 4
    // and `btl_chr_max` 7, enemies are 4, 5 and 6.
    return any_living(app, 0, app.btl_ply_max, fits);
}
template <class Fits>
bool any_enemy(const GameLib& app, Fits fits) {
    return any_living(app, app.btl_ply_max, app.btl_chr_max, fits);
}

/// Returns the number of enemies of the actor's kind that are able to act (alive, not paralysed or
/// asleep), including the actor itself.
int same_kind_count(const GameLib& app) {
    const int actor = acting_battler(app);
    // Starts at 1 for the actor, which the loop skips. With one other enemy of its kind awake and
    // another asleep, the result is 2. If the actor isn't an enemy, it stays 1.
    int count = 1;
    for (int idx = app.btl_ply_max; idx < app.btl_chr_max; ++idx) {
        const bool can_act = app.btl_chr_hp_write[idx] > 0 &&
                             !has_status(app, idx, ailment::paralysis | ailment::sleep);
        count += idx != actor && can_act && IsBtlEnemy(app, actor) &&
                 enemy_kind(app, idx) == enemy_kind(app, actor);
    }
    return count;
}

/// Whether the condition of a skill's first effect is met. If not, some skills also store a reason.
bool meets_effect_condition(GameLib& app, int idx, int skill_id, int gauge) {
    const SkillRow skill = skill_row(skill_id);
    const bool has_raised_stat = has_status(app, idx, ailment::raised_stats);
    // Each skill gets only the case of its first effect. Cases that return false without
    // `refuse_skill` leave the reason at 0, which later produces the general message.
    switch (skill.effect1) {
        case SkillCode::ailment_and_debuff_removal:
            // The user must be healthy to cure the target. No skill has this effect yet.
            return !has_status(app, idx, kCurableStates);
        case SkillCode::poison_or_paralysis_cure: {
            const int ailments = cured_ailments(skill);
            // One affected living member is enough, even if the user is healthy.
            return any_member(app,
                              [&](int battler) { return has_status(app, battler, ailments); }) ||
                   refuse_skill(app, refusal::no_ailments);
        }
        case SkillCode::ailment_and_debuff_transfer:
            // Enemies may use this even with nothing to transfer; the party's side may not.
            return IsBtlEnemy(app, idx) || has_status(app, idx, kCurableStates);
        case SkillCode::buff_copy:
            // Two living members are required so that someone besides the user can receive the
            // copy.
            return has_raised_stat && BtlLivingCountGet(app, BattlerGroup::members) >= 2;
        case SkillCode::own_buffs_as_debuffs:
        case SkillCode::buff_transfer:
            return has_raised_stat;
        case SkillCode::resistance_copy:
            return any_enemy(app,
                             [&](int battler) { return IsAllowedToEmyTaiseiGet(app, battler); });
        case SkillCode::action_series:
            // Both flags must be clear; either one blocks the skill.
            return !(app.renzokuKoudouFlg || app.renzokuKoudouDeathFlg) ||
                   refuse_skill(app, refusal::used_up);
        case SkillCode::immediate_turn:
            return !app.turnQuickSkillUseFlg || refuse_skill(app, refusal::used_up);
        case SkillCode::companion_copy:
            return BtlPlyHitogataCountGet(app) >= 1 && app.btl_ply_death != 0;
        case SkillCode::heal_per_companion:
            return BtlPlyHitogataCountGet(app) >= 1;
        case SkillCode::companion_summon: {
            // `param1` is used as an index into this array, so its range is checked before the
            // element is read.
            const auto& summoned_kinds = app.isHitogataShoukan;
            const bool is_valid =
                skill.param1 >= 0 && skill.param1 < static_cast<int>(summoned_kinds.size());
            return (is_valid && !summoned_kinds[skill.param1]) ||
                   refuse_skill(app, refusal::already_summoned);
        }
        case SkillCode::haste_at_full_gauge:
            // `gauge` is the caller's value, not the one stored for the battler.
            return gauge == kFullBreakGauge;
        case SkillCode::full_restoration_at_1_hp:
            return app.btl_chr_hp_write[idx] == 1;
        case SkillCode::gauge_requirement:
            return gauge != 0;
        case SkillCode::two_random_stats_buff:
            // Only the variant for neighbours can lack a target, so other ranges pass at once.
            if (GetSkillTargetType(app, skill_id, idx) != range_code::neighbours) return true;
            return any_member(app,
                              [&](int battler) { return are_neighbours(app, idx, battler); }) ||
                   refuse_skill(app, refusal::no_target);
        case SkillCode::escape:
            return app.normalBtlMode || refuse_skill(app, refusal::not_available_now);
        case SkillCode::same_kind_requirement:
            // `param3` includes the user: a value of 3 needs two others of its kind that can act.
            return same_kind_count(app) >= skill.param3 ||
                   refuse_skill(app, refusal::not_available_now);
        default: {
            // Prevents a second use while the loss of HP still runs. Only skills whose first
            // effect has no case above get this check.
            const bool is_still_active = skill.effect2 == SkillCode::hp_loss_per_turn &&
                                         (app.btl_chr_flg[idx] & battler_flag::damaged_each_turn);
            return !is_still_active || refuse_skill(app, refusal::still_active);
        }
    }
}

/// Whether a skill is still available. Some skills work only once, others only while a certain
/// party member is alive.
bool is_still_available(const GameLib& app, int idx, const SkillRow& skill) {
    constexpr CharacterId kPartner = 2;
    if (skill.effect2 == SkillCode::partner_requirement) {
        constexpr int kFirstSlot = 0;  // checked instead if the partner isn't in the party
        // The slot lookup falls back to the first slot, so without the partner the skill depends
        // on whoever is there.
        return app.btl_chr_hp_write[hen_tairetu_idx_get(app, kPartner, kFirstSlot)] > 0;
    }
    // Tracked per battler, so one battler's use doesn't block another's.
    if (skill.effect2 == SkillCode::once_per_battle) return !app.hajaUseFlg[idx];
    return skill.effect1 != SkillCode::damage_sharing || !app.isMigawariUse;
}

/// Checks skills that spread states between enemies: they need two enemies and a state to spread.
/// Returns true for all other skills.
bool has_states_to_spread(GameLib& app, const SkillRow& skill) {
    if (skill.effect1 != SkillCode::debuff_spread && skill.effect1 != SkillCode::ailment_spread)
        return true;
    // With a single enemy there is nobody to spread to, whatever its state. This is checked first,
    // so it also determines the message.
    if (BtlLivingCountGet(app, BattlerGroup::unsummoned_enemies) < 2)
        return refuse_skill(app, refusal::no_target);
    const bool spreads_lowered_stats = skill.effect1 == SkillCode::debuff_spread;
    // The same bits decide what to search for, and the matching reason is chosen below.
    const int bits = spreads_lowered_stats ? ailment::lowered_stats : ailment::common_ailments;
    return any_enemy(app, [&](int battler) { return has_status(app, battler, bits); }) ||
           refuse_skill(app,
                        spreads_lowered_stats ? refusal::no_lowered_stats : refusal::no_ailments);
}

bool can_pay(GameLib& app, int idx, int skill, const SkillResources& resources) {
    const int cost = skill_cost(app, idx, skill);
    // Break skills compare the gauge in whole bars: a cost of 2 needs at least twice
    // `kBreakBarValue`. Having exactly the cost is enough.
    const bool can_afford =
        IsBreakSkill(skill) ? resources.gauge >= kBreakBarValue * cost : resources.ep >= cost;
    if (can_afford) return true;
    return refuse_skill(app, IsBreakSkill(skill) ? refusal::no_gauge : refusal::no_ep);
}

/// Checks skills of the party's side that target neighbours: they need a living neighbour, or a
/// dead one if the skill revives. Returns true for all other skills.
bool has_required_neighbour(GameLib& app, int idx, int skill) {
    if (!IsBtlChr(app, idx) ||
        GetSkillTargetType(app, skill, acting_battler(app)) != range_code::neighbours)
        return true;
    const bool revives = skill_row(skill).effect1 == SkillCode::revival;
    const int end = revives ? BtlPlayerMaxGet(app) : app.btl_ply_max;
    for (int battler = 0; battler < end; ++battler) {
        const bool is_defeated = app.btl_chr_hp_write[battler] < 1;
        // One comparison covers both cases: a revival looks for a defeated neighbour, any other
        // skill for a living one.
        if (is_defeated == revives && are_neighbours(app, idx, battler)) return true;
    }
    return refuse_skill(app, refusal::no_target);
}

}  // namespace

bool IsBtlSkillUseOK(GameLib& app, int idx, int skill_id, const SkillResources& resources,
                     bool checks_cost_and_targets) {
    // Clears the reason of an earlier check, which would otherwise appear for a failure that
    // stores none.
    app.skl_use_err_code = 0;
    const SkillRow skill = skill_row(skill_id);
    if (!meets_effect_condition(app, idx, skill_id, resources.gauge)) return false;
    // This check can't store a reason, so its failures show the general message.
    if (!is_still_available(app, idx, skill)) return false;
    // Without the full check, only the skill's own conditions count; cost, neighbours and states
    // to spread are ignored.
    if (!checks_cost_and_targets) return true;
    if (!has_states_to_spread(app, skill)) return false;
    // The side follows whose turn it is, not `idx`.
    const BattlerGroup side = IsBtlChrActionTurn(app) ? BattlerGroup::party : BattlerGroup::enemies;
    const bool alone = BtlLivingCountGet(app, side) <= 1;
    // A revival is exempt because its targets are defeated: the last one standing must still be
    // able to use it.
    if (alone && IsNonMeSkill(skill_id) && skill.effect1 != SkillCode::revival) {
        return refuse_skill(app, refusal::no_target);
    }
    // A running combo waives the cost, but the checks before and after it still apply.
    if (!app.bcombo_ply_flg2 && !can_pay(app, idx, skill_id, resources)) return false;
    return has_required_neighbour(app, idx, skill_id);
}

bool IsBtlSelectSkillUse(GameLib& app, int skill) {
    // A negative id means that there is no skill, and it must not reach the table lookup.
    if (skill < 0) return false;
    // A revival needs someone to revive. This comes before the combo shortcut, so even a running
    // combo can't pick a pointless revival.
    const bool all_alive = BtlLivingCountGet(app, BattlerGroup::members) == BtlPlayerMaxGet(app);
    if (all_alive && skill_row(skill).effect1 == SkillCode::revival)
        return refuse_skill(app, refusal::no_target);
    const bool is_continuing_combo = app.bcombo_ply_flg2;
    if (is_continuing_combo) return true;  // with any skill, regardless of its cost
    const int actor = acting_battler(app);
    return IsBtlSkillUseOK(app, actor, skill,
                           {app.btl_chr_sp_write[actor], app.btl_chr_bp_gauge_write[actor]});
}

std::string_view take_refusal_message(GameLib& app) {
    // Reading the reason also resets it, so a second call returns the general message.
    const int reason = std::exchange(app.skl_use_err_code, 0);
    return GDAT::skl_err_str[reason ? reason : refusal::not_available_now];
}

bool IsBtlSkillUse(const GameLib& app) {
    return app.btl_com_dat == command::energy_skill || app.btl_com_dat == command::physical_skill;
}

bool IsBtlSkillLock(const GameLib& app, int idx) {
    // -1 stands for the battler whose turn it is.
    const int battler = idx == -1 ? int{acting_battler(app)} : idx;
    return has_status(app, battler, ailment::seal);
}

}  // namespace seirinki
