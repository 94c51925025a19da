/*
 * Picks what an enemy's skill is aimed at, and turns the skill down if it would achieve nothing.
 * `choose_skill_target` starts from the skill in `selectSkillIdx` and the battler already in
 * `Attack_Target`, then keeps that battler, replaces it or returns a decision to attack instead.
 * `BtlEmySkillTargetAreaSet` derives the area from `Attack_Target`, so it has to run after the
 * target is settled. `GetBtlEmyEventSkillTarget` is a separate, shorter path that returns the
 * target and doesn't write `Attack_Target` itself. The searches rely on the party having the
 * indices below `btl_ply_max` and the enemies those from there to `btl_chr_max`.
 */
#include "battle/flow/enemy_skill_targets.h"

#include <algorithm>

#include "battle/actions/enemy_summons.h"
#include "battle/actions/living_battlers.h"
#include "battle/actions/skill_properties.h"
#include "battle/flow/battlers.h"
#include "battle/flow/enemies.h"
#include "battle/flow/enemy_areas.h"
#include "battle/flow/enemy_targets.h"
#include "battle/flow/target_cursor.h"
#include "battle/flow/targets.h"
#include "common/random.h"
#include "data/tables/skills.h"
#include "party/roster.h"
#include "state/battler_flags.h"
#include "state/game_lib.h"

namespace seirinki {
namespace {

// Raised MDEF counts here, for finding battlers whose raises can be stolen or removed, although
// `raised_stat_flag` has no case for it.
constexpr int kRaisedStats =
    ailment::agl_up | ailment::atk_up | ailment::def_up | ailment::mnd_up | ailment::mdef_up;
constexpr int kVariantFlags = battler_flag2::large_variant | battler_flag2::rapid_variant;

/// Returns the first battler from `first` up to, but not including, `end` for which `matches` is
/// true, or `kNoBattler`.
template <class Predicate>
int find_battler(int first, int end, Predicate matches) {
    // The lowest matching index wins, so the searches built on this prefer earlier slots. An empty
    // range gives `kNoBattler`.
    for (int idx = first; idx < end; ++idx) {
        if (matches(idx)) return idx;
    }
    return kNoBattler;
}
template <class Predicate>
int find_enemy(const GameLib& app, Predicate matches) {
    return find_battler(app.btl_ply_max, app.btl_chr_max, matches);
}
template <class Predicate>
int find_party_battler(const GameLib& app, Predicate matches) {
    return find_battler(0, app.btl_ply_max, matches);
}

bool has_hp(const GameLib& app, int idx) { return app.btl_chr_hp[idx] > 0; }

/// Returns the first living enemy whose turn it isn't, or `kNoBattler`.
int find_other_living_enemy(const GameLib& app) {
    // The acting enemy is left out, so a lone survivor finds nobody and the caller has to decide
    // what happens then.
    return find_enemy(app,
                      [&](int enemy) { return has_hp(app, enemy) && !IsBtlActiveChr(app, enemy); });
}

/// Returns the wounded ally with the lowest percentage of HP, or `kNoBattler`.
int find_most_wounded(const GameLib& app) {
    // A wounded ally is at 99 percent at most after rounding down, so starting at 100 lets the
    // first one found always qualify.
    int found = kNoBattler, min_percent = 100;
    for (int idx = app.btl_ply_max; idx < app.btl_chr_max; ++idx) {
        // 64 bits, because `hp * 100` would overflow a 32-bit `int` from about 21.5 million HP.
        const std::int64_t hp = app.btl_chr_hp[idx];
        // An ally that gets past this line has at least 1 HP and less than its maximum, so the
        // division below can't be by zero. The acting enemy isn't excluded and may heal itself.
        if (hp < 1 || hp >= app.btl_chr_hp_max[idx] || is_summoned(app, idx)) continue;
        const int percent = static_cast<int>(hp * 100 / app.btl_chr_hp_max[idx]);
        // On a tie, the earlier ally stays. With 50 of 200 HP (25 percent) and then 30 of 120 HP
        // (also 25), the first one is healed.
        if (percent >= min_percent) continue;
        found = idx;
        min_percent = percent;
    }
    return found;
}

/// Returns the ally with the most HP if it has more than the enemy itself, otherwise `kNoBattler`.
int find_ally_with_most_hp(const GameLib& app, int idx) {
    // Starting from the enemy's own HP makes the strict comparison below skip the enemy itself and
    // all allies that wouldn't improve on it. With 500 HP of its own and allies at 400, 700 and
    // 700, the first ally with 700 is returned.
    int found = kNoBattler, max_hp = app.btl_chr_hp[idx];
    for (int other = app.btl_ply_max; other < app.btl_chr_max; ++other) {
        if (app.btl_chr_hp[other] <= max_hp) continue;
        found = other;
        max_hp = app.btl_chr_hp[other];
    }
    return found;
}

int find_defeated_ally(const GameLib& app) {
    // Summoned enemies are passed over, so a revival isn't spent on them.
    return find_enemy(app,
                      [&](int enemy) { return !has_hp(app, enemy) && !is_summoned(app, enemy); });
}

int find_ally_of_kind(const GameLib& app, int kind) {
    return find_enemy(
        app, [&](int enemy) { return has_hp(app, enemy) && enemy_kind(app, enemy) == kind; });
}

int find_ally_without_variant(const GameLib& app, int idx) {
    return find_enemy(app, [&](int other) {
        return other != idx && app.btl_chr_hp_write[other] > 0 &&
               !(app.btl_chr_flg2[other] & kVariantFlags);
    });
}

bool can_summon(const GameLib& app, int idx) {
    constexpr int kNewEnemyIndex = 1;  // stands for all enemies but the first one
    // The check for a free place applies only in `normalBtlMode`; in other battles this condition
    // is always met.
    return !app.normalBtlMode ||
           IsBtlEmyCanPlaced(app, app.btl_chr_size[idx], kNewEnemyIndex, kIgnoreDefeated);
}

/// Aims the skill at `target`. Returns `fallback` if that is `kNoBattler`, because the skill can't
/// be used then.
SkillDecision set_target(GameLib& app, int target, SkillDecision fallback) {
    // `Attack_Target` keeps its earlier value here, so a caller that gets the fallback still has
    // the battler from before the search.
    if (target == kNoBattler) return fallback;
    app.Attack_Target = target;
    return SkillDecision::use_skill;
}

SkillDecision choose_target_by_effect(GameLib& app, int idx, const SkillRow& skill) {
    using enum SkillDecision;
    const int target = app.Attack_Target;
    switch (skill.effect1) {
        case SkillCode::revival:
            return set_target(app, find_defeated_ally(app), attack_random_target);
        case SkillCode::variant_transformation: {
            const bool is_suitable =
                !(app.btl_chr_flg2[target] & kVariantFlags) && app.btl_chr_hp_write[target] > 0;
            // The battler that is already targeted has priority; the search for another enemy
            // starts only if that one is defeated or already a variant.
            if (is_suitable) return use_skill;
            return set_target(app, find_ally_without_variant(app, idx), attack_random_target);
        }
        case SkillCode::hp_copy:
            return set_target(app, find_ally_with_most_hp(app, idx), attack_random_target);
        case SkillCode::buff_steal:
            return set_target(
                app,
                find_party_battler(
                    app, [&](int member) { return app.btl_chr_stat[member] & kRaisedStats; }),
                attack);
        default: {
            // The remainder is an offset into the enemies' slots: with `btl_ply_max` at 5 and
            // `btl_emy_all_max` at 3, an offset of 2 gives index 7. The lower limit of 1 prevents
            // a division by zero.
            const int random_enemy =
                app.btl_ply_max + srnd(app) % std::max<int>(1, app.btl_emy_all_max);
            return set_target(
                app, BtlChangeDeathTarget(app, random_enemy, TargetReplacement::random), attack);
        }
    }
}

SkillDecision choose_support_target(GameLib& app, int idx, const SkillRow& skill) {
    using enum SkillDecision;
    // The order of the checks in this method matters, because the first match decides. A healing
    // skill never gets to the checks of its effects, and `choose_target_by_effect` sees only the
    // skills that nothing above it has claimed.
    const bool is_healing = skill.type == skill_type::heal || skill.type == skill_type::heal_strike;
    if (is_healing) return set_target(app, find_most_wounded(app), attack_random_target);
    if (IsNonMeSkill(app.selectSkillIdx)) {
        const int ally = find_other_living_enemy(app);
        // Without another living enemy, the skill falls back on its user only if its second effect
        // allows that. Otherwise `ally` is still `kNoBattler`, and the enemy attacks.
        const bool targets_self =
            ally == kNoBattler && skill.effect2 == SkillCode::self_target_fallback;
        return set_target(app, targets_self ? idx : ally, attack);
    }
    if (skill.effect2 == SkillCode::enemy_kind_restriction) {
        return set_target(app, find_ally_of_kind(app, skill.param3), attack);
    }
    if (skill.effect1 == SkillCode::merge) {
        // The user itself is the target of a merge, as it is of a split or of reinforcements
        // below. The conditions only decide whether the skill can be used at all.
        return set_target(app, can_merge(app, idx) ? idx : kNoBattler, attack_random_target);
    }
    if (skill.effect1 == SkillCode::split || skill.effect1 == SkillCode::reinforcements) {
        // An enemy splits into two of equal size.
        const bool has_room =
            skill.effect1 != SkillCode::split || has_room_for_size(app, app.btl_chr_size[idx]);
        return set_target(app, can_summon(app, idx) && has_room ? idx : kNoBattler,
                          attack_random_target);
    }
    if (is_centred_on_actor(skill.range)) return set_target(app, idx, attack);
    return choose_target_by_effect(app, idx, skill);
}

/// Returns the flag in `btl_chr_stat` of the stat that an effect raises, or 0 if the effect doesn't
/// raise AGL, ATK, DEF or MND.
int raised_stat_flag(SkillCode effect) {
    switch (effect) {
        case SkillCode::agl_buff:
            return ailment::agl_up;
        case SkillCode::atk_buff:
            return ailment::atk_up;
        case SkillCode::def_buff:
            return ailment::def_up;
        case SkillCode::mnd_buff:
            return ailment::mnd_up;
        default:
            return 0;
    }
}

/// Whether a support skill would be wasted, because the target already has the stat raise or is a
/// companion, or because there is no ally to cover.
bool is_wasted(const GameLib& app, const SkillRow& skill) {
    // The enemy that uses the skill is itself one of the living, so a count of 1 means that it has
    // nobody to cover.
    if (skill.effect2 == SkillCode::ally_cover &&
        BtlLivingCountGet(app, BattlerGroup::enemies) <= 1)
        return true;
    // This reads the target that `choose_support_target` has just set, so the check is only
    // meaningful after that call.
    const int target = app.Attack_Target, stat_flag = raised_stat_flag(skill.effect1);
    // Effects without a flag, such as healing or revival, are never treated as wasted here.
    if (!stat_flag) return false;
    return (app.btl_chr_stat[target] & stat_flag) || is_summoned(app, target);
}

SkillDecision choose_attack_skill_target(GameLib& app, const SkillRow& skill) {
    using enum SkillDecision;
    constexpr int kOnlyTarget = 2;  // the character whom `party_member_restriction` is about
    const int target = app.Attack_Target;
    const auto has_raised_stats = [&](int member) {
        return (app.btl_chr_stat[member] & kRaisedStats) != 0;
    };
    switch (skill.effect1) {
        case SkillCode::buff_and_guard_removal:
        case SkillCode::buff_removal:
            if (!has_raised_stats(target)) return use_skill;
            // Of several battlers with raised stats, the first one is the target.
            return set_target(app, find_party_battler(app, has_raised_stats), use_skill);
        case SkillCode::buff_steal:
            return set_target(app, find_party_battler(app, has_raised_stats), attack);
        case SkillCode::max_hp_reduction_to_1:
            // A target whose maximum HP is already 1 can't be reduced further, so another member
            // is looked for. If all of them are at 1, the enemy attacks.
            if (app.btl_chr_hp_max[target] != 1 && !is_summoned(app, target)) return use_skill;
            return set_target(
                app,
                find_battler(0, BtlPlayerMaxGet(app),
                             [&](int member) { return app.btl_chr_hp_max[member] != 1; }),
                attack);
        case SkillCode::party_member_restriction: {
            const int slot = hen_tairetu_idx_get(app, kOnlyTarget);
            // The target so far doesn't matter for this skill. `slot` is tested for a negative
            // value first, because `has_hp` would otherwise read before the start of the HP array.
            return set_target(app, slot >= 0 && has_hp(app, slot) ? slot : kNoBattler, attack);
        }
        case SkillCode::instant_death_on_mark: {
            const int marked = find_party_battler(app, [&](int member) {
                return (app.btl_chr_stat[member] & ailment::any_mark) != 0;
            });
            // The search only answers whether anybody is marked; `Attack_Target` stays as it is.
            return marked == kNoBattler ? attack : use_skill;
        }
        default:
            return use_skill;
    }
}

}  // namespace

SkillDecision choose_skill_target(GameLib& app, int idx) {
    const SkillRow skill = skill_row(app.selectSkillIdx);
    // Attack skills return here, so the check for wasted skills covers support skills only.
    if (!IsSupportTypeSkill(app.selectSkillIdx)) return choose_attack_skill_target(app, skill);
    const SkillDecision decision = choose_support_target(app, idx, skill);
    // With any other decision, `Attack_Target` may still be the battler from before the search, so
    // there is nothing to check.
    return decision == SkillDecision::use_skill && is_wasted(app, skill)
               ? SkillDecision::attack_random_target
               : decision;
}

void BtlEmySkillTargetAreaSet(GameLib& app) {
    const int actor = acting_battler(app), skill = app.selectSkillIdx;
    const int area = BtlSkillTargetChk(app, app.btl_chr_area[app.Attack_Target]);
    const int range = GetSkillTargetType(app, skill, actor);
    const auto try_aim = [&](int from) {
        // Without the reset, targets from the previous attempt could still be counted, and an area
        // that reaches nobody would look usable.
        BtlTargetReset(app);
        BtlTargetSetRange(app, from, range);
        return app.tag_set_idx_max > 0;
    };
    std::int8_t& aimed_area = app.btl_chr_skill_tag[actor];
    aimed_area = static_cast<std::int8_t>(area);
    // The area of the chosen target has priority. The other areas are tried only if the skill
    // reaches nobody from there.
    if (try_aim(area)) return;
    const bool is_support = IsSupportTypeSkill(skill);
    // Support skills search the enemies' areas, from `kFirstEnemyArea` up to `kAreas`, and attack
    // skills the party's areas below that. The lowest area that reaches somebody is taken.
    const int first = is_support ? kFirstEnemyArea : 0, end = is_support ? kAreas : kFirstEnemyArea;
    for (int from = first; from < end; ++from) {
        if (!try_aim(from)) continue;
        aimed_area = static_cast<std::int8_t>(from);
        return;
    }
}

int GetBtlEmyEventSkillTarget(GameLib& app, int skill_id) {
    const int actor = acting_battler(app);
    // Drawn before the cases are told apart, so this uses up a random number even if the result
    // isn't needed.
    const int random_target = GetBtlEmyFastRandomTarget(app);
    const SkillRow skill = skill_row(skill_id);
    const auto aim_at = [&](int idx) {
        app.btl_chr_skill_tag[actor] = static_cast<std::int8_t>(app.btl_chr_area[idx]);
    };
    if (is_centred_on_actor(skill.range)) {
        aim_at(actor);
        return actor;
    }
    if (skill.effect1 == SkillCode::revival) {
        const int defeated = find_enemy(app, [&](int enemy) { return !has_hp(app, enemy); });
        if (defeated == kNoBattler) return random_target;
        aim_at(defeated);
        return defeated;
    }
    if (IsSupportTypeSkill(skill_id)) {
        const int ally = IsNonMeSkill(skill_id) ? find_other_living_enemy(app) : kNoBattler;
        // Also taken by support skills for which `IsNonMeSkill` is false, since no ally is looked
        // for then.
        if (ally == kNoBattler) {
            aim_at(actor);
            return random_target;
        }
        aim_at(ally);
        return ally;
    }
    // The command and the skill have to be stored before `BtlEmySkillTargetSet`, which finds out
    // the range through `BtlAtkRangeTyepGet` and passes it nothing but `app`.
    app.btl_com_dat = command::energy_skill;
    app.selectSkillIdx = skill_id;
    BtlEmySkillTargetSet(app, actor, app.btl_chr_area[random_target]);
    return random_target;
}

}  // namespace seirinki
