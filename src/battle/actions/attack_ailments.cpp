// Attack skill effects that inflict ailments and lower stats.

#include <algorithm>
#include <initializer_list>

#include "battle/actions/ailments.h"
#include "battle/actions/attack_elements.h"
#include "battle/actions/damage_requests.h"
#include "battle/actions/skill_effect_handlers.h"
#include "battle/actions/stat_changes.h"
#include "battle/flow/battlers.h"
#include "common/random.h"
#include "data/tables/ailments.h"
#include "data/tables/elements.h"
#include "messages/battle.h"
#include "state/battler_flags.h"
#include "state/game_lib.h"

namespace seirinki {
namespace {

constexpr int kAilmentFrames = 16, kShortAilmentFrames = 8;

/// Tries to inflict an ailment. `infliction.wait` is added to the delay of the effect.
void inflict_ailment(const SkillEffect& effect, int ailment, Infliction infliction) {
    infliction.wait += effect.wait;
    infliction.poisoner = effect.actor;
    BtlBadStatusSet(effect.app, effect.target, ailment, infliction);
}

/// Tries to inflict several ailments, which are shown one after another. The skill hits if at least
/// one of them is inflicted.
void inflict_several_ailments(const SkillEffect& effect, std::initializer_list<int> ailments,
                              Infliction infliction) {
    bool any = false;
    for (const int ailment : ailments) {
        inflict_ailment(effect, ailment, infliction);
        any |= effect.app.attack_hit_flg;
        infliction.wait += kShortAilmentFrames;
    }
    effect.app.attack_hit_flg = any;
}

template <int ailment>
void inflict_by_skill(SkillEffect& effect) {
    inflict_ailment(effect, ailment, {.chance = effect.value});
}

void poison_target(SkillEffect& effect) {
    constexpr int kOnlyHunted = 99, kStrong = 100;
    const bool only_affects_hunted = effect.skill.param3 == kOnlyHunted;
    const bool hunted = effect.app.btl_chr_flg2[effect.target] & battler_flag2::hunted;
    if (only_affects_hunted && !hunted) return;
    const bool strong = only_affects_hunted || effect.skill.param3 == kStrong;
    inflict_ailment(effect, ailment_id::poison, {.chance = effect.value, .strong = strong});
}

void paralyse_target(SkillEffect& effect) {
    if (effect.is_modified_by(SkillCode::water_enemy_restriction) &&
        BtlChrZokuGet(effect.app, effect.target) != element::water)
        return;
    inflict_ailment(effect, ailment_id::paralysis, {.chance = effect.value});
}

void reduce_to_one(int& points, int& displayed) { points = displayed = std::min(points, 1); }

/// Applies one of six effects at random: poison, paralysis, sleep, darkness, HP reduced to 1 or EP
/// reduced to 1. The last two are excluded if the skill was reflected to its user.
void apply_random_misfortune(SkillEffect& effect) {
    constexpr int kAilments[] = {ailment_id::poison, ailment_id::paralysis, ailment_id::sleep,
                                 ailment_id::darkness};
    GameLib& app = effect.app;
    constexpr int kAilmentCount = std::size(kAilments), kOnlyOneHp = kAilmentCount,
                  kMisfortuneCount = kAilmentCount + 2;
    const bool is_reflected = effect.target == effect.actor;
    const int roll = srnd(app) % (is_reflected ? kAilmentCount : kMisfortuneCount);
    if (roll < kAilmentCount) return inflict_ailment(effect, kAilments[roll], {.chance = 100});
    if (roll == kOnlyOneHp) {
        reduce_to_one(app.btl_chr_hp[effect.target], app.btl_chr_hp_write[effect.target]);
    } else {
        reduce_to_one(app.btl_chr_sp[effect.target], app.btl_chr_sp_write[effect.target]);
    }
    effect.mark_as_hit();
}

void lower_stats(SkillEffect& effect, std::initializer_list<int> stats, int amount) {
    for (const int stat : stats) {
        BtlStatusChangeCtrl(
            effect.app, effect.target,
            {.stat = stat, .amount = amount, .wait = effect.wait, .shows_miss = false});
        effect.wait += kAilmentFrames;
    }
    effect.mark_as_hit();
}

/// Returns the stat change of a skill that lowers a stat, as a negative number. Some skills have a
/// 50 % chance to double it. If they do, the actor's equipment doesn't increase it any further.
int skill_stat_reduction(const SkillEffect& effect) {
    constexpr int kMayDouble = 99;
    const bool is_doubled = effect.skill.param3 == kMayDouble && effect.roll_chance(50);
    return is_doubled ? -2 * effect.value : effect.stat_reduction(effect.value);
}

/// Returns the stat change of a skill that lowers a stat, as a negative number: one rank (15 %)
/// with a chance of `one_step_chance` percent, otherwise two.
int random_stat_reduction(const SkillEffect& effect, int one_step_chance) {
    return effect.roll_chance(one_step_chance) ? effect.stat_reduction(kStatStep) : -kMaxStatChange;
}

/// Lowers a stat. With some skills, the number of ranks is random.
void lower_stat(SkillEffect& effect, int stat) {
    constexpr int kRandom = 100;
    const int amount = effect.skill.param3 == kRandom ? random_stat_reduction(effect, 50)
                                                      : effect.stat_reduction(effect.value);
    lower_stats(effect, {stat}, amount);
}

void lower_atk(SkillEffect& effect) {
    constexpr int kAlsoMnd = 97;
    const int amount = skill_stat_reduction(effect);
    lower_stats(effect, {stat_id::atk}, amount);
    if (effect.skill.param3 == kAlsoMnd) lower_stats(effect, {stat_id::mnd}, amount);
}

void lower_def(SkillEffect& effect) {
    const bool breaks_def =
        effect.is_modified_by(SkillCode::max_def_debuff_on_critical) && effect.app.atk_critical_flg;
    lower_stats(effect, {stat_id::def},
                breaks_def ? -kMaxStatChange : skill_stat_reduction(effect));
}

/// Lowers one of two stats by one or two ranks (15 or 30 %). Both the stat and the number of ranks
/// are random.
void lower_one_stat(SkillEffect& effect, int likely_stat, int other_stat) {
    const int chance = effect.skill.param3;  // of one rank, and also of `likely_stat`
    const int amount = random_stat_reduction(effect, chance);
    const int stat = effect.roll_chance(chance) ? likely_stat : other_stat;
    lower_stats(effect, {stat}, amount);
}

/// Lowers the target's MND. Also raises the actor's MND by the same amount, but only once per
/// action.
void steal_mnd(SkillEffect& effect) {
    lower_stats(effect, {stat_id::mnd}, -effect.skill.param1);
    if (!claim_once_per_action(effect.app)) return;
    BtlStatusChangeCtrl(effect.app, effect.actor,
                        {.stat = stat_id::mnd, .amount = effect.skill.param1, .wait = effect.wait});
    effect.wait += kStatChangeFrames;
    effect.mark_as_hit();
}

/// Whether the target is on the actor's side.
bool is_target_ally(const SkillEffect& effect) {
    return effect.is_target_enemy() == IsBtlEnemy(effect.app, effect.actor);
}

/// Raises the target's stats if `amount` is positive, and lowers them if it is negative.
void change_all_stats(SkillEffect& effect, int amount) {
    constexpr int kChance = 100;
    effect.mark_as_hit();
    if (amount > 0)
        return BtlAllParameterUpSet(effect.app, effect.target, amount, effect.base_wait);
    BtlAllParameterDownSet(effect.app, effect.target, -amount, kChance, effect.base_wait);
}

void lower_random_stats(SkillEffect& effect) {
    constexpr int kOnlyOnePower = 1, kOnlyOneParam3 = 99;
    const bool only_one =
        effect.skill.power == kOnlyOnePower || effect.skill.param3 == kOnlyOneParam3;
    const int count = only_one ? 1 : rolled_stat_count(srnd(effect.app) % 100, {20, 35, 65, 90});
    for (int i = 0; i < count; ++i) {
        const int stat = BtlRandomChgStatsGet(effect.app, effect.target, StatDirection::down);
        if (stat == -1) break;
        effect.change_stat(stat, effect.stat_reduction(effect.skill.param1));
    }
    effect.mark_as_hit();
}

/// Ailments in the same order as in `GDAT::stat_darw_list` and `GDAT::stat_taisei_darw_list`.
constexpr int kListedAilments[] = {ailment_id::poison, ailment_id::poison, ailment_id::darkness,
                                   ailment_id::paralysis, ailment_id::sleep};

/// Inflicts on the target every ailment that the actor was given.
void pass_on_ailments(SkillEffect& effect) {
    constexpr int kSeverePoisonIndex = 1;
    bool any = false;
    for (int i = 0; i < static_cast<int>(std::size(kListedAilments)); ++i) {
        if (!effect.app.btl_ijou_huyo_chk[effect.actor][i]) continue;
        inflict_ailment(effect, kListedAilments[i], {.strong = i == kSeverePoisonIndex});
        any |= effect.app.attack_hit_flg;
        effect.wait += kAilmentFrames;
    }
    effect.app.attack_hit_flg = any;
}

/// Inflicts ailments of the target again, which turns them into their severe forms. Only darkness
/// stays as it is, because a battler that suffers from it is immune to it. It still counts towards
/// the number of ailments that the skill affects.
void worsen_ailments(SkillEffect& effect) {
    constexpr int kAilmentsWithSevereForm[] = {ailment_id::poison, ailment_id::darkness,
                                               ailment_id::mark};
    int remaining = std::min(GetIjouRankUpOkNum(effect.app, effect.target), effect.skill.param3);
    if (remaining <= 0 || !effect.roll_chance(effect.skill.param1)) return;
    for (const int ailment : kAilmentsWithSevereForm) {
        if (remaining == 0 || !has_status(effect.app, effect.target, 1 << ailment)) continue;
        inflict_ailment(effect, ailment, {.strong = true});
        --remaining;
    }
}

/// Removes resistances of the target and inflicts the ailments that they prevented.
void break_resistances(SkillEffect& effect) {
    GameLib& app = effect.app;
    bool any = false;
    for (int i = 0; i < GDAT::stat_taisei_darw_list.size(); ++i) {
        const int resistance = GDAT::stat_taisei_darw_list[i];
        if (!(app.btl_chr_flg3[effect.target] & resistance)) continue;
        if (!effect.roll_chance(effect.skill.param1)) continue;
        app.btl_chr_flg3[effect.target] &= ~resistance;
        inflict_ailment(effect, kListedAilments[i], {});
        effect.show_message(message::resisted_ailment_given);
        effect.wait += kShortAilmentFrames;
        any = true;
    }
    app.attack_hit_flg = any;
    effect.shows_miss = !any;
}

constexpr EffectHandler kAilmentHandlers[] = {
    {SkillCode::poison, poison_target},
    {SkillCode::mark,
     [](SkillEffect& effect) {
         constexpr int kStrong = 100;
         inflict_ailment(effect, ailment_id::mark,
                         {.chance = effect.value, .strong = effect.skill.param3 == kStrong});
     }},
    {SkillCode::paralysis, paralyse_target},
    {SkillCode::seal,
     [](SkillEffect& effect) {
         inflict_ailment(effect, ailment_id::seal, {.chance = effect.skill.param1});
     }},
    {SkillCode::sleep, inflict_by_skill<ailment_id::sleep>},
    {SkillCode::confusion, inflict_by_skill<ailment_id::confusion>},
    {SkillCode::blindness, inflict_by_skill<ailment_id::darkness>},
    {SkillCode::poison_and_paralysis,
     [](SkillEffect& effect) {
         inflict_several_ailments(effect, {ailment_id::poison, ailment_id::paralysis},
                                  {.chance = effect.value});
     }},
    {SkillCode::agl_debuff_poison_and_paralysis,
     [](SkillEffect& effect) {
         lower_stats(effect, {stat_id::agl}, -effect.skill.param1);
         inflict_several_ailments(effect, {ailment_id::poison, ailment_id::paralysis},
                                  {.chance = effect.skill.param2});
         effect.mark_as_hit();
     }},
    {SkillCode::poison_and_sleep,
     [](SkillEffect& effect) {
         inflict_several_ailments(effect, {ailment_id::poison, ailment_id::sleep},
                                  {.chance = effect.skill.param1});
     }},
    {SkillCode::poison_and_blindness,
     [](SkillEffect& effect) {
         inflict_several_ailments(effect, {ailment_id::poison, ailment_id::darkness},
                                  {.strong = true});
     }},
    {SkillCode::random_misfortune, apply_random_misfortune},
    {SkillCode::paralysis_poison_and_debuff,
     [](SkillEffect& effect) {
         BtlAllStatusIjyouSet(effect.app, effect.target, effect.skill.param2, effect.total_wait());
     }},
    {SkillCode::random_ailments,
     [](SkillEffect& effect) {
         if (effect.roll_chance(effect.skill.param1)) {
             BtlRandomStatusIjyouSet(effect.app, effect.target, effect.skill.param2,
                                     effect.total_wait());
         }
     }},
    {SkillCode::agl_debuff, [](SkillEffect& effect) { lower_stat(effect, stat_id::agl); }},
    {SkillCode::atk_debuff, lower_atk},
    {SkillCode::def_debuff, lower_def},
    {SkillCode::mnd_debuff,
     [](SkillEffect& effect) {
         lower_stats(effect, {stat_id::mnd}, skill_stat_reduction(effect));
     }},
    {SkillCode::mdef_debuff, [](SkillEffect& effect) { lower_stat(effect, stat_id::mdef); }},
    {SkillCode::atk_and_mnd_debuff,
     [](SkillEffect& effect) {
         lower_stats(effect, {stat_id::mnd, stat_id::atk}, skill_stat_reduction(effect));
     }},
    {SkillCode::mnd_and_mdef_debuff,
     [](SkillEffect& effect) {
         lower_stats(effect, {stat_id::mnd, stat_id::mdef}, effect.stat_reduction(effect.value));
     }},
    {SkillCode::atk_or_mnd_debuff,
     [](SkillEffect& effect) { lower_one_stat(effect, stat_id::atk, stat_id::mnd); }},
    {SkillCode::def_or_mdef_debuff,
     [](SkillEffect& effect) { lower_one_stat(effect, stat_id::def, stat_id::mdef); }},
    {SkillCode::def_or_mdef_debuff_chance,
     [](SkillEffect& effect) {
         if (!effect.roll_chance(effect.skill.param3)) return;
         const int stat = effect.roll_chance(50) ? stat_id::def : stat_id::mdef;
         lower_stats(effect, {stat}, effect.stat_reduction(effect.value));
     }},
    {SkillCode::mnd_steal, steal_mnd},
    {SkillCode::def_debuff_or_atk_buff,
     [](SkillEffect& effect) {
         if (effect.is_target_enemy())
             return lower_stats(effect, {stat_id::def}, -effect.skill.param1);
         effect.change_stat(stat_id::atk, effect.skill.param1, kAilmentFrames);
         effect.mark_as_hit();
     }},
    {SkillCode::atk_and_agl_debuff,
     [](SkillEffect& effect) {
         lower_stats(effect, {stat_id::atk, stat_id::agl}, -effect.value);
     }},
    {SkillCode::atk_mnd_and_agl_debuff,
     [](SkillEffect& effect) {
         constexpr int kEnabled = 100;  // does nothing with any other third parameter
         if (effect.skill.param3 != kEnabled) return;
         const int chance = effect.skill.param1;  // of two ranks for ATK and MND, of one for AGL
         lower_stats(effect, {stat_id::atk}, random_stat_reduction(effect, 100 - chance));
         lower_stats(effect, {stat_id::mnd}, random_stat_reduction(effect, 100 - chance));
         lower_stats(effect, {stat_id::agl}, random_stat_reduction(effect, chance));
     }},
};

constexpr EffectHandler kWeakeningHandlers[] = {
    {SkillCode::all_stats_debuff,
     [](SkillEffect& effect) {
         change_all_stats(effect, effect.stat_reduction(effect.skill.param1));
     }},
    {SkillCode::ally_buff_or_enemy_debuff,
     [](SkillEffect& effect) {
         change_all_stats(effect,
                          is_target_ally(effect) ? effect.skill.power : -effect.skill.power);
     }},
    {SkillCode::atk_and_def_buff_or_debuff,
     [](SkillEffect& effect) {
         const int amount = is_target_ally(effect) ? effect.skill.param1 : -effect.skill.param1;
         effect.change_stat(stat_id::atk, amount);
         effect.change_stat(stat_id::def, amount);
         effect.mark_as_hit();
     }},
    {SkillCode::random_stats_debuff, lower_random_stats},
    {SkillCode::each_stat_random_debuff,
     [](SkillEffect& effect) {
         BtlAllParameterRanDownSet(effect.app, effect.target, effect.wait);
         effect.mark_as_hit();
     }},
    {SkillCode::ailment_worsening, worsen_ailments},
    {SkillCode::ailment_copy, pass_on_ailments},
    {SkillCode::resistance_break, break_resistances},
};

}  // namespace

const std::span<const EffectHandler> kAilmentEffects{kAilmentHandlers};
const std::span<const EffectHandler> kWeakeningEffects{kWeakeningHandlers};

}  // namespace seirinki
