// Support skill effects that raise stats, for a few turns or for the rest of the battle.

#include <algorithm>
#include <initializer_list>

#include "battle/actions/damage_requests.h"
#include "battle/actions/skill_effect_handlers.h"
#include "battle/actions/stat_changes.h"
#include "battle/flow/battlers.h"
#include "battle/flow/defeat.h"
#include "battle/flow/messages.h"
#include "common/random.h"
#include "data/tables/ailments.h"
#include "data/tables/battle_commands.h"
#include "data/tables/skill_lists.h"
#include "messages/battle.h"
#include "state/battler_flags.h"
#include "state/game_lib.h"

namespace seirinki {
namespace {

using StatValues = Array<std::int16_t, 15>;
using StatValuesField = StatValues GameLib::*;

/// Returns the amount by which a skill raises a stat. Some skills have a 50 % chance to double it,
/// up to two ranks. Otherwise, equipment may increase it.
int skill_stat_increase(const SkillEffect& effect) {
    constexpr int kMayDouble = 98, kByParameter = 99;
    const int amount =
        effect.skill.param3 == kByParameter ? effect.skill.param1 : effect.skill.power;
    if (effect.skill.param3 == kMayDouble && effect.roll_chance(50))
        return std::min(2 * amount, kMaxStatChange);
    return effect.stat_increase(amount);
}

void raise_stats(SkillEffect& effect, std::initializer_list<int> stats, int amount,
                 int max_turns = 5) {
    for (const int stat : stats) effect.change_stat(stat, amount, kStatChangeFrames, max_turns);
    effect.mark_as_hit();
}

template <int... stats>
void raise_by_skill(SkillEffect& effect) {
    raise_stats(effect, {stats...}, skill_stat_increase(effect));
}

/// Raises a random stat that isn't at its limit yet, `count` times in a row.
void raise_random_stats(SkillEffect& effect, int count) {
    for (int i = 0; i < count; ++i) {
        const int stat = BtlRandomChgStatsGet(effect.app, effect.target, StatDirection::up);
        if (stat == -1) break;
        effect.change_stat(stat, effect.stat_increase(effect.skill.power));
    }
    effect.mark_as_hit();
}

/// Raises a random stat, one to six times in a row.
void raise_random_number_of_stats(SkillEffect& effect) {
    constexpr int kAtLeastTwo = 98, kOnlyOne = 99, kFirstThreshold = 30;
    int roll = effect.skill.param3 == kOnlyOne ? 0 : srnd(effect.app) % 100;
    // The first threshold is the one for a second stat. Make every roll reach it.
    if (effect.skill.param3 == kAtLeastTwo) roll += kFirstThreshold;
    raise_random_stats(effect, rolled_stat_count(roll, {kFirstThreshold, 65, 85, 95, 100}));
}

/// Returns the amount by which a skill raises a stat: `one_step` with a chance of `one_step_chance`
/// percent, otherwise two ranks.
int random_stat_increase(const SkillEffect& effect, int one_step_chance, int one_step) {
    return effect.roll_chance(one_step_chance) ? effect.stat_increase(one_step) : kMaxStatChange;
}

void raise_defences_and_agl(SkillEffect& effect) {
    constexpr int kEnabled = 100;  // the effect does nothing with any other third parameter
    if (effect.skill.param3 != kEnabled) return;
    const int small_raise_chance = effect.skill.param1, small_defence_raise = effect.skill.power;
    for (const int stat : {stat_id::def, stat_id::mdef}) {
        effect.change_stat(stat,
                           random_stat_increase(effect, small_raise_chance, small_defence_raise));
    }
    effect.change_stat(stat_id::agl, random_stat_increase(effect, small_raise_chance, kStatStep));
    effect.mark_as_hit();
}

void raise_several_stats(SkillEffect& effect) {
    constexpr int kWithMdef = 97, kWithMnd = 98, kWithDef = 99;
    const int amount = effect.stat_increase(effect.value);
    switch (effect.skill.param3) {
        case kWithMdef:
            return raise_stats(effect, {stat_id::agl, stat_id::atk, stat_id::mdef}, amount);
        case kWithMnd:
            return raise_stats(effect, {stat_id::agl, stat_id::atk, stat_id::mnd}, amount);
        case kWithDef:
            return raise_stats(effect, {stat_id::agl, stat_id::atk, stat_id::def}, amount);
        default:
            raise_stats(effect, {stat_id::agl, stat_id::atk, stat_id::def, stat_id::mnd}, amount);
            effect.wait += kStatChangeFrames;
    }
}

void show_raised_marker(const SkillEffect& effect, int stat) {
    BtlDamageReqCtrl(effect.app, effect.target,
                     {.kind = damage_kind::raised_stat_marker + stat, .wait = effect.wait});
}

/// For each stat that is raised by exactly one rank, increases the raise to the amount given by the
/// skill.
void strengthen_one_step_buffs(SkillEffect& effect) {
    constexpr int kIntervalFrames = 12;
    for (const int stat : {stat_id::atk, stat_id::agl, stat_id::def, stat_id::mnd, stat_id::mdef}) {
        if (stat_change(effect.app, effect.target, stat) != kStatStep) continue;
        set_stat_change(effect.app, effect.target, stat, effect.skill.param1);
        show_raised_marker(effect, stat);
        effect.wait += kIntervalFrames;
    }
}

void prolong_buffs(SkillEffect& effect) {
    GameLib& app = effect.app;
    for (int stat = 0; stat < stat_id::count; ++stat) {
        if (stat_change(app, effect.target, stat) <= 0) continue;
        prolong_state(app, effect.target, kStatCounters[stat], effect.value);
        effect.show_message(message::raises_last_longer, 120);
    }
    effect.mark_as_hit();
}

/// Copies the actor's raised stats to the target, including their remaining turns.
void copy_actor_buffs(SkillEffect& effect) {
    constexpr int kIntervalFrames = 16;
    GameLib& app = effect.app;
    for (const int stat : {stat_id::atk, stat_id::def, stat_id::agl, stat_id::mnd}) {
        const int actor_change = stat_change(app, effect.actor, stat);
        if (actor_change <= 0 || is_summoned(app, effect.target) || effect.target == effect.actor)
            continue;
        copy_counter(app, effect.actor, effect.target, kStatCounters[stat]);
        set_stat_change(app, effect.target, stat, actor_change);
        show_raised_marker(effect, stat);
        effect.wait += kIntervalFrames;
    }
    effect.show_message(message::raises_spread);
    effect.mark_as_hit();
}

/// Raises all five stats, but costs the target HP.
void raise_all_stats_for_hp(SkillEffect& effect) {
    constexpr int kCostDelayFrames = 85;
    raise_stats(effect, {stat_id::agl, stat_id::atk, stat_id::def, stat_id::mnd, stat_id::mdef},
                effect.skill.param1);
    const int cost = BtlHpCalc(effect.app.btl_chr_hp_max[effect.target], effect.skill.param3);
    BtlDamageReqCtrl_O(
        effect.app, effect.target,
        {.amount = -std::max(1, cost), .kind = damage_kind::non_lethal, .wait = kCostDelayFrames});
    effect.show_message(message::all_raised_for_hp, 90);
}

/// Adds a percentage of one stat field (`source`) to another (`destination`) for the rest of the
/// battle.
struct StatGrowth {
    StatValuesField source, destination;
};
void add_stat_percentage(GameLib& app, int idx, std::initializer_list<StatGrowth> growths,
                         int percent) {
    constexpr int kMaxStatValue = 32'000;
    for (const StatGrowth& growth : growths) {
        std::int16_t& value = (app.*growth.destination)[idx];
        const int growth_amount = (app.*growth.source)[idx] * percent / 100;
        value = static_cast<std::int16_t>(
            std::clamp(value + growth_amount, -kMaxStatValue, kMaxStatValue));
    }
}

constexpr StatGrowth kAtkGrowth{&GameLib::btl_chr_atk, &GameLib::btl_chr_atk2};
constexpr StatGrowth kDefGrowth{&GameLib::btl_chr_def, &GameLib::btl_chr_def2};
constexpr StatGrowth kMndGrowth{&GameLib::btl_chr_mnd, &GameLib::btl_chr_mnd2};
constexpr StatGrowth kMdefGrowth{&GameLib::btl_chr_mdef, &GameLib::btl_chr_mdef2};
constexpr StatGrowth kAglGrowth{&GameLib::btl_chr_agl, &GameLib::btl_chr_agl2};
/// Like `kAtkGrowth`, but uses the second of the two bonuses that are added to ATK.
constexpr StatGrowth kSecondAtkGrowth{&GameLib::btl_chr_atk, &GameLib::btl_chr_atk3};

void raise_for_battle(SkillEffect& effect) {
    constexpr int kOnlyAtk = 98, kAtkMndAndAgl = 99;
    const int percent = effect.skill.param1;
    if (effect.skill.param3 == kOnlyAtk) {
        add_stat_percentage(effect.app, effect.target, {kSecondAtkGrowth}, percent);
        effect.show_message(message::attack_rose_for_good, 120);
    } else if (effect.skill.param3 == kAtkMndAndAgl) {
        add_stat_percentage(effect.app, effect.target, {kAtkGrowth, kMndGrowth, kAglGrowth},
                            percent);
        effect.show_message(message::three_values_rose_for_good, 90);
    } else {
        add_stat_percentage(effect.app, effect.target,
                            {kAtkGrowth, kDefGrowth, kMndGrowth, kAglGrowth, kMdefGrowth}, percent);
        effect.show_message(message::all_rose_for_good, 90);
    }
}

/// Enrages a battler: raises two of its stats, or raises its AGL and puts it out of control.
void enrage_target(SkillEffect& effect) {
    constexpr int kRaisesAtkAndAgl = 1, kRaisesAtkAndMnd = 2;  // values of the skill's power
    constexpr int kAtkAndAglPercent = 50, kBerserkAglPercent = 40;
    // These change the stats themselves instead of their bonuses.
    constexpr StatGrowth kBaseAtkGrowth{&GameLib::btl_chr_atk, &GameLib::btl_chr_atk};
    constexpr StatGrowth kBaseMndGrowth{&GameLib::btl_chr_mnd, &GameLib::btl_chr_mnd};
    constexpr StatGrowth kBaseAglGrowth{&GameLib::btl_chr_agl, &GameLib::btl_chr_agl};
    GameLib& app = effect.app;
    effect.mark_as_hit();
    if (effect.skill.power == kRaisesAtkAndAgl) {
        add_stat_percentage(app, effect.target, {kBaseAtkGrowth, kBaseAglGrowth},
                            kAtkAndAglPercent);
        return effect.show_message(message::strength_and_agility_raised);
    }
    if (effect.skill.power == kRaisesAtkAndMnd) {
        add_stat_percentage(app, effect.target, {kBaseAtkGrowth, kBaseMndGrowth},
                            effect.skill.param1);
        return effect.show_message(message::strength_and_mind_raised);
    }
    // AGL isn't raised again if the battler is already enraged.
    if (!(app.btl_chr_flg2[effect.target] & battler_flag2::berserk))
        add_stat_percentage(app, effect.target, {kBaseAglGrowth}, kBerserkAglPercent);
    effect.give_state({counter::berserk, FlagWord::flags2, battler_flag2::berserk}, kPermanent);
    BtlMessageReq(app, message::lost_reason(BtlChrNameGet(app, effect.target)), {}, 60);
}

/// Adds a share of an ally's stats to those of the actor. The ally dies.
void absorb_ally(SkillEffect& effect) {
    constexpr StatValuesField kStatFields[] = {&GameLib::btl_chr_agl, &GameLib::btl_chr_atk,
                                               &GameLib::btl_chr_def, &GameLib::btl_chr_mnd,
                                               &GameLib::btl_chr_mdef};
    GameLib& app = effect.app;
    for (const StatValuesField field : kStatFields) {
        StatValues& values = app.*field;
        const int sum = values[effect.actor] + effect.skill.param1 * values[effect.target] / 100;
        values[effect.actor] = static_cast<std::int16_t>(std::clamp(sum, -1, 32'000));
    }
    BtlDeathSet(app, effect.target, DefeatReason::defeated);
    effect.show_message(message::all_raised, 90);
}

/// Reduces the actor's AGL to 0 and makes its whole side deal more damage.
void trade_agl_for_side_damage(SkillEffect& effect) {
    GameLib& app = effect.app;
    effect.mark_as_hit();
    app.btl_chr_flg2[effect.actor] |= battler_flag2::boosts_side_damage;
    app.btl_chr_agl[effect.actor] = app.btl_chr_agl2[effect.actor] =
        app.btl_chr_agl3[effect.actor] = 0;
    set_stat_change(app, effect.actor, stat_id::agl, 0);
    effect.show_message(message::all_friends_hit_harder, 90);
}

constexpr EffectHandler kRaisingHandlers[] = {
    {SkillCode::agl_buff, raise_by_skill<stat_id::agl>},
    {SkillCode::atk_buff, raise_by_skill<stat_id::atk>},
    {SkillCode::def_buff, raise_by_skill<stat_id::def>},
    {SkillCode::mnd_buff, raise_by_skill<stat_id::mnd>},
    {SkillCode::mdef_buff, raise_by_skill<stat_id::mdef>},
    {SkillCode::def_and_mnd_buff, raise_by_skill<stat_id::def, stat_id::mnd>},
    {SkillCode::atk_and_mnd_buff,
     [](SkillEffect& effect) {
         raise_stats(effect, {stat_id::atk, stat_id::mnd}, effect.value);
     }},
    {SkillCode::def_and_mdef_buff,
     [](SkillEffect& effect) {
         raise_stats(effect, {stat_id::def, stat_id::mdef}, effect.value);
     }},
    {SkillCode::atk_and_agl_buff,
     [](SkillEffect& effect) {
         const bool first_turn = effect.app.btl_chr_turn[effect.actor] == 1;
         raise_stats(effect, {stat_id::atk, stat_id::agl},
                     first_turn ? kMaxStatChange : effect.value);
     }},
    {SkillCode::def_or_mdef_buff,
     [](SkillEffect& effect) {
         raise_stats(effect, {effect.roll_chance(50) ? stat_id::def : stat_id::mdef},
                     effect.skill.power);
     }},
    {SkillCode::atk_mnd_and_agl_buff,
     [](SkillEffect& effect) {
         constexpr int kMaxTurns = 8;
         raise_stats(effect, {stat_id::atk, stat_id::mnd, stat_id::agl}, effect.value, kMaxTurns);
     }},
    {SkillCode::def_mdef_and_agl_buff, raise_defences_and_agl},
    {SkillCode::random_stats_buff, raise_random_number_of_stats},
    {SkillCode::two_random_stats_buff, [](SkillEffect& effect) { raise_random_stats(effect, 2); }},
    {SkillCode::buff_boost, strengthen_one_step_buffs},
    {SkillCode::buff_extension, prolong_buffs},
    {SkillCode::buff_copy, copy_actor_buffs},
    {SkillCode::buff_transfer, copy_actor_buffs},  // the actor's buffs end after the action
    {SkillCode::multi_stat_buff, raise_several_stats},
    {SkillCode::all_stats_random_buff,
     [](SkillEffect& effect) {
         constexpr int kOneStepChance = 50, kAllStatsFrames = 60;
         BtlAllParameterUpSet(effect.app, effect.target,
                              random_stat_increase(effect, kOneStepChance, kStatStep), effect.wait);
         effect.mark_as_hit();
         effect.wait += kAllStatsFrames;
     }},
    {SkillCode::each_stat_random_buff,
     [](SkillEffect& effect) {
         BtlAllParameterRanUpSet(effect.app, effect.target, effect.wait);
         effect.mark_as_hit();
     }},
    {SkillCode::all_stats_buff,
     [](SkillEffect& effect) {
         constexpr int kGivesExtraAction = 100;
         const int amount = effect.stat_increase(effect.skill.param1);
         BtlAllParameterUpSet(effect.app, effect.target, amount, effect.wait);
         if (effect.skill.param3 == kGivesExtraAction) effect.app.two_active_flg = true;
         effect.mark_as_hit();
     }},
    {SkillCode::all_stats_buff_for_hp, raise_all_stats_for_hp},
    {SkillCode::buff_while_losing_hp,
     [](SkillEffect& effect) {
         constexpr int kMaxChange = 9999;
         GameLib& app = effect.app;
         if (app.HpTurnDamFlg) return;  // a battler is already losing HP for raised stats
         for (const StatValuesField field :
              {&GameLib::btl_chr_add_agl2, &GameLib::btl_chr_add_str2, &GameLib::btl_chr_add_def2,
               &GameLib::btl_chr_add_mnd2}) {
             auto& value = (app.*field)[effect.actor];
             value = static_cast<std::int16_t>(std::min(value + effect.skill.param1, kMaxChange));
         }
     }},
    {SkillCode::ally_absorption, absorb_ally},
    {SkillCode::berserk, enrage_target},
    {SkillCode::permanent_buff, raise_for_battle},
    {SkillCode::permanent_self_agl_buff,
     [](SkillEffect& effect) {
         effect.app.btl_chr_agl2[effect.actor] = 0;  // replaces earlier raises instead of adding up
         add_stat_percentage(effect.app, effect.actor, {kAglGrowth}, effect.skill.param1);
         effect.show_message(message::speed_rose_for_good, 90);
         effect.mark_as_hit();
     }},
    {SkillCode::side_damage_boost, trade_agl_for_side_damage},
};

}  // namespace

const std::span<const EffectHandler> kStatRaisingEffects{kRaisingHandlers};

}  // namespace seirinki
