// Attack skill effects that inflict ailments and lower stats.

#include <algorithm>
#include <initializer_list>

#include "battle/actions/ailments.h"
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

void inflict_ailment(const SkillEffect& it, int ailment, int chance, int extra_wait = 0,
                     bool strong = false) {
    BtlBadStatusSet(it.app, it.target, ailment,
                    {.chance = chance, .wait = it.wait + extra_wait, .strong = strong});
    if (ailment == ailment_id::poison && it.app.attack_hit_flg) {
        it.app.btl_poison_set_chr[it.target] = static_cast<std::int16_t>(it.actor);
    }
}

/// Tries to inflict several ailments, which are shown one after another. The skill hits if at least
/// one of them is inflicted.
void inflict_several_ailments(const SkillEffect& it, std::initializer_list<int> ailments,
                              int chance, int extra_wait = 0, bool strong = false) {
    bool any = false;
    for (const int ailment : ailments) {
        inflict_ailment(it, ailment, chance, extra_wait, strong);
        any |= it.app.attack_hit_flg;
        extra_wait += kShortAilmentFrames;
    }
    it.app.attack_hit_flg = any;
}

void poison_target(SkillEffect& it) {
    constexpr int kOnlyHunted = 99, kStrong = 100;
    const bool hunted = it.app.btl_chr_flg2[it.target] & battler_flag2::hunted;
    if (it.skill.param3 == kOnlyHunted && !hunted) return;
    const bool strong = it.skill.param3 == kStrong || it.skill.param3 == kOnlyHunted;
    inflict_ailment(it, ailment_id::poison, it.value, 0, strong);
}

void paralyse_target(SkillEffect& it) {
    const bool first = it.skill.effect1 == it.code;
    if (first && it.skill.effect2 == SkillCode::only_against_water &&
        !(it.is_target_enemy() &&
          it.app.btl_emy_zoku[it.target - it.app.btl_ply_max] == element::water)) {
        return;
    }
    inflict_ailment(it, ailment_id::paralysis, it.value);
}

void reduce_to_one(int& points, int& displayed) { points = displayed = std::min(points, 1); }

/// Applies one of six effects at random: poison, paralysis, sleep, darkness, HP reduced to 1 or EP
/// reduced to 1. The last two are excluded if the skill was reflected to its user.
void apply_random_misfortune(SkillEffect& it) {
    constexpr int kAilments[] = {ailment_id::poison, ailment_id::paralysis, ailment_id::sleep,
                                 ailment_id::darkness};
    GameLib& app = it.app;
    const int roll = srnd(app) % (it.target == it.actor ? 4 : 6);
    if (roll < 4) return inflict_ailment(it, kAilments[roll], 100);
    if (roll == 4) reduce_to_one(app.btl_chr_hp[it.target], app.btl_chr_hp_write[it.target]);
    if (roll == 5) reduce_to_one(app.btl_chr_sp[it.target], app.btl_chr_sp_write[it.target]);
    it.mark_as_hit();
}

void lower_stats(SkillEffect& it, std::initializer_list<int> stats, int amount) {
    for (const int stat : stats) {
        BtlStatusChangeCtrl(it.app, it.target,
                            {.stat = stat, .amount = amount, .wait = it.wait, .shows_miss = false});
        it.wait += kAilmentFrames;
    }
    it.mark_as_hit();
}

/// Returns the stat change of a skill that lowers a stat. Some skills have a 50 % chance to double
/// it.
int lowering_amount(const SkillEffect& it) {
    constexpr int kMayDouble = 99;
    return it.skill.param3 == kMayDouble && it.roll_chance(50) ? -2 * it.value
                                                               : it.lower_amount(it.value);
}

/// Returns the stat change of a skill that lowers a stat: one rank (15 %) with a chance of
/// `one_step_chance` percent, otherwise two.
int one_or_two_steps_down(const SkillEffect& it, int one_step_chance) {
    return it.roll_chance(one_step_chance) ? it.lower_amount(kStatStep) : -kMaxStatChange;
}

void lower_agl(SkillEffect& it) {
    const bool strong = it.skill.param3 == 100;
    lower_stats(it, {stat::agl},
                strong ? one_or_two_steps_down(it, 50) : it.lower_amount(it.value));
}

void lower_atk(SkillEffect& it) {
    constexpr int kAlsoMnd = 97;
    const int amount = lowering_amount(it);
    lower_stats(it, {stat::atk}, amount);
    if (it.skill.param3 == kAlsoMnd) lower_stats(it, {stat::mnd}, amount);
}

void lower_def(SkillEffect& it) {
    const bool breaks = it.skill.effect1 == it.code &&
                        it.skill.effect2 == SkillCode::critical_breaks_def &&
                        it.app.atk_critical_flg;
    lower_stats(it, {stat::def}, breaks ? -kMaxStatChange : lowering_amount(it));
}

/// Lowers one of two stats by one or two ranks (15 or 30 %). Both the stat and the number of ranks
/// are random.
void lower_one_stat(SkillEffect& it, int likely_stat, int other_stat) {
    const int amount = one_or_two_steps_down(it, it.skill.param3);
    lower_stats(it, {it.roll_chance(it.skill.param3) ? likely_stat : other_stat}, amount);
}

/// Lowers the target's MND. Also raises the actor's MND by the same amount, but only once per
/// action.
void steal_mnd(SkillEffect& it) {
    lower_stats(it, {stat::mnd}, -it.skill.param1);
    if (it.app.oneChkKoukaFlg) return;
    it.app.oneChkKoukaFlg = true;
    BtlStatusChangeCtrl(it.app, it.actor,
                        {.stat = stat::mnd, .amount = it.skill.param1, .wait = it.wait});
    it.wait += 14;
    it.mark_as_hit();
}

/// Whether the target is on the actor's side.
bool is_target_ally(const SkillEffect& it) {
    return it.is_target_enemy() == IsBtlEnemy(it.app, it.actor);
}

void change_all_stats(SkillEffect& it, int amount) {
    it.mark_as_hit();
    if (amount > 0) return BtlAllParameterUpSet(it.app, it.target, amount, it.base_wait);
    BtlAllParameterDownSet(it.app, it.target, -amount, 100, it.base_wait, false, true);
}

void lower_random_stats(SkillEffect& it) {
    constexpr int kThresholds[] = {20, 35, 65, 90, 100};
    const bool only_one = it.skill.power == 1 || it.skill.param3 == 99;
    const int roll = only_one ? 0 : srnd(it.app) % 100;
    auto count =
        1 + std::ranges::count_if(kThresholds, [&](int threshold) { return roll >= threshold; });
    for (; count > 0; --count) {
        const int stat = BtlRandomChgStatsGet(it.app, it.target, StatDirection::down);
        if (stat == -1) break;
        it.change_stat(stat, it.lower_amount(it.skill.param1));
    }
    it.mark_as_hit();
}

/// Ailments in the same order as in `GDAT::stat_darw_list`.
constexpr int kListedAilments[] = {ailment_id::poison, ailment_id::poison, ailment_id::darkness,
                                   ailment_id::paralysis, ailment_id::sleep};

/// Inflicts on the target every ailment that the actor was given.
void pass_on_ailments(SkillEffect& it) {
    constexpr int kSevere = 1;
    bool any = false;
    for (int i = 0; i < 5; ++i) {
        if (!it.app.btl_ijou_huyo_chk[it.actor][i]) continue;
        inflict_ailment(it, kListedAilments[i], 100, 0, i == kSevere);
        any |= it.app.attack_hit_flg;
        it.wait += kAilmentFrames;
    }
    it.app.attack_hit_flg = any;
}

/// Turns ailments of the target into their severe forms by inflicting them again. Darkness stays as
/// it is, because a battler that suffers from it is immune to it.
void worsen_ailments(SkillEffect& it) {
    constexpr int kWithSevereForm[] = {ailment_id::poison, ailment_id::darkness,
                                       ailment_id::target};
    int remaining = std::min(GetIjouRankUpOkNum(it.app, it.target), it.skill.param3);
    if (remaining <= 0 || !it.roll_chance(it.skill.param1)) return;
    for (const int ailment : kWithSevereForm) {
        if (remaining == 0 || !(it.app.btl_chr_stat[it.target] & 1 << ailment)) continue;
        inflict_ailment(it, ailment, 100, 0, true);
        --remaining;
    }
}

/// Removes resistances of the target and inflicts the ailments that they prevented.
void break_resistances(SkillEffect& it) {
    GameLib& app = it.app;
    bool any = false;
    for (int i = 0; i < GDAT::stat_taisei_darw_list.size(); ++i) {
        const int resistance = GDAT::stat_taisei_darw_list[i];
        if (!(app.btl_chr_flg3[it.target] & resistance) || !it.roll_chance(it.skill.param1))
            continue;
        app.btl_chr_flg3[it.target] &= ~resistance;
        inflict_ailment(it, kListedAilments[i], 100);
        it.show_message(message::resisted_ailment_given);
        it.wait += kShortAilmentFrames;
        any = true;
    }
    app.attack_hit_flg = any;
    it.shows_miss = !any;
}

constexpr EffectHandler kAilmentHandlers[] = {
    {SkillCode::poisons, poison_target},
    {SkillCode::marks_target,
     [](SkillEffect& it) {
         inflict_ailment(it, ailment_id::target, it.value, 0, it.skill.param3 == 100);
     }},
    {SkillCode::paralyses, paralyse_target},
    {SkillCode::seals,
     [](SkillEffect& it) { inflict_ailment(it, ailment_id::seal, it.skill.param1); }},
    {SkillCode::lulls, [](SkillEffect& it) { inflict_ailment(it, ailment_id::sleep, it.value); }},
    {SkillCode::confuses,
     [](SkillEffect& it) { inflict_ailment(it, ailment_id::confusion, it.value); }},
    {SkillCode::blinds,
     [](SkillEffect& it) { inflict_ailment(it, ailment_id::darkness, it.value); }},
    {SkillCode::poisons_and_paralyses,
     [](SkillEffect& it) {
         inflict_several_ailments(it, {ailment_id::poison, ailment_id::paralysis}, it.value);
     }},
    {SkillCode::slows_poisons_and_paralyses,
     [](SkillEffect& it) {
         lower_stats(it, {stat::agl}, -it.skill.param1);
         inflict_several_ailments(it, {ailment_id::poison, ailment_id::paralysis}, it.skill.param2);
         it.mark_as_hit();
     }},
    {SkillCode::poisons_and_lulls,
     [](SkillEffect& it) {
         inflict_several_ailments(it, {ailment_id::poison, ailment_id::sleep}, it.skill.param1);
     }},
    {SkillCode::poisons_and_blinds,
     [](SkillEffect& it) {
         inflict_several_ailments(it, {ailment_id::poison, ailment_id::darkness}, 100, 0, true);
     }},
    {SkillCode::draws_misfortune, apply_random_misfortune},
    {SkillCode::brings_all_ailments,
     [](SkillEffect& it) {
         BtlAllStatusIjyouSet(it.app, it.target, it.skill.param2, it.total_wait());
     }},
    {SkillCode::brings_drawn_ailments,
     [](SkillEffect& it) {
         if (it.roll_chance(it.skill.param1)) {
             BtlRandomStatusIjyouSet(it.app, it.target, it.skill.param2, it.total_wait());
         }
     }},
    {SkillCode::lowers_agl, lower_agl},
    {SkillCode::lowers_atk, lower_atk},
    {SkillCode::lowers_def, lower_def},
    {SkillCode::lowers_mnd,
     [](SkillEffect& it) { lower_stats(it, {stat::mnd}, lowering_amount(it)); }},
    {SkillCode::lowers_mdef,
     [](SkillEffect& it) {
         const bool strong = it.skill.param3 == 100;
         lower_stats(it, {stat::mdef},
                     strong ? one_or_two_steps_down(it, 50) : it.lower_amount(it.value));
     }},
    {SkillCode::lowers_atk_and_mnd,
     [](SkillEffect& it) {
         lower_stats(it, {stat::mnd, stat::atk}, lowering_amount(it));
     }},
    {SkillCode::lowers_mnd_and_mdef,
     [](SkillEffect& it) {
         lower_stats(it, {stat::mnd, stat::mdef}, it.lower_amount(it.value));
     }},
    {SkillCode::lowers_atk_or_mnd,
     [](SkillEffect& it) { lower_one_stat(it, stat::atk, stat::mnd); }},
    {SkillCode::lowers_def_or_mdef,
     [](SkillEffect& it) { lower_one_stat(it, stat::def, stat::mdef); }},
    {SkillCode::may_lower_a_defence,
     [](SkillEffect& it) {
         if (!it.roll_chance(it.skill.param3)) return;
         const int stat = it.roll_chance(50) ? stat::def : stat::mdef;
         lower_stats(it, {stat}, it.lower_amount(it.value));
     }},
    {SkillCode::takes_mnd, steal_mnd},
    {SkillCode::lowers_def_of_enemies,
     [](SkillEffect& it) {
         if (it.is_target_enemy()) return lower_stats(it, {stat::def}, -it.skill.param1);
         it.change_stat(stat::atk, it.skill.param1, kAilmentFrames);
         it.mark_as_hit();
     }},
    {SkillCode::lowers_atk_and_agl,
     [](SkillEffect& it) {
         lower_stats(it, {stat::atk, stat::agl}, -it.value);
     }},
    {SkillCode::lowers_atk_mnd_and_agl,
     [](SkillEffect& it) {
         if (it.skill.param3 != 100) return;
         const int chance = it.skill.param1;
         lower_stats(it, {stat::atk}, one_or_two_steps_down(it, 100 - chance));
         lower_stats(it, {stat::mnd}, one_or_two_steps_down(it, 100 - chance));
         lower_stats(it, {stat::agl}, one_or_two_steps_down(it, chance));
     }},
};

constexpr EffectHandler kWeakeningHandlers[] = {
    {SkillCode::lowers_all,
     [](SkillEffect& it) { change_all_stats(it, it.lower_amount(it.skill.param1)); }},
    {SkillCode::raises_friends_lowers_foes,
     [](SkillEffect& it) {
         change_all_stats(it, is_target_ally(it) ? it.skill.power : -it.skill.power);
     }},
    {SkillCode::changes_atk_and_def,
     [](SkillEffect& it) {
         const int amount = is_target_ally(it) ? it.skill.param1 : -it.skill.param1;
         it.change_stat(stat::atk, amount);
         it.change_stat(stat::def, amount);
         it.mark_as_hit();
     }},
    {SkillCode::lowers_drawn, lower_random_stats},
    {SkillCode::lowers_all_variously,
     [](SkillEffect& it) {
         BtlAllParameterRanDownSet(it.app, it.target, it.wait);
         it.mark_as_hit();
     }},
    {SkillCode::worsens_ailments, worsen_ailments},
    {SkillCode::passes_ailments_on, pass_on_ailments},
    {SkillCode::breaks_resistances, break_resistances},
};

}  // namespace

const std::span<const EffectHandler> kAilmentEffects{kAilmentHandlers};
const std::span<const EffectHandler> kWeakeningEffects{kWeakeningHandlers};

}  // namespace seirinki
