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
int skill_raise_amount(const SkillEffect& it) {
    constexpr int kByParameter = 99, kMayDouble = 98;
    const int amount = it.skill.param3 == kByParameter ? it.skill.param1 : it.skill.power;
    if (it.skill.param3 == kMayDouble && it.roll_chance(50))
        return std::min(2 * amount, kMaxStatChange);
    return it.raise_amount(amount);
}

void raise_stats(SkillEffect& it, std::initializer_list<int> stats, int amount, int max_turns = 5) {
    for (const int stat : stats) it.change_stat(stat, amount, 14, max_turns);
    it.mark_as_hit();
}

/// Raises a random stat that isn't at its limit yet, `count` times in a row.
void raise_random_stats(SkillEffect& it, int count) {
    for (int i = 0; i < count; ++i) {
        const int stat = BtlRandomChgStatsGet(it.app, it.target, StatDirection::up);
        if (stat == -1) break;
        it.change_stat(stat, it.raise_amount(it.skill.power));
    }
    it.mark_as_hit();
}

/// Raises a random stat, one to six times in a row.
void raise_random_number_of_stats(SkillEffect& it) {
    constexpr int kThresholds[] = {30, 65, 85, 95, 100};
    int roll = it.skill.param3 == 99 ? 0 : srnd(it.app) % 100;
    if (it.skill.param3 == 98) roll += 30;
    const auto passed_count =
        std::ranges::count_if(kThresholds, [&](int threshold) { return roll >= threshold; });
    raise_random_stats(it, static_cast<int>(passed_count) + 1);
}

/// Returns the amount by which a skill raises a stat: `one_step` with a chance of `chance` percent,
/// otherwise two ranks.
int one_or_two_steps_up(const SkillEffect& it, int chance, int one_step) {
    return it.roll_chance(chance) ? it.raise_amount(one_step) : kMaxStatChange;
}

void raise_defences_and_agl(SkillEffect& it) {
    if (it.skill.param3 != 100) return;
    it.change_stat(stat::def, one_or_two_steps_up(it, it.skill.param1, it.skill.power));
    it.change_stat(stat::mdef, one_or_two_steps_up(it, it.skill.param1, it.skill.power));
    it.change_stat(stat::agl, one_or_two_steps_up(it, it.skill.param1, kStatStep));
    it.mark_as_hit();
}

void raise_several_stats(SkillEffect& it) {
    const int amount = it.raise_amount(it.value);
    switch (it.skill.param3) {
        case 97:
            return raise_stats(it, {stat::agl, stat::atk, stat::mdef}, amount);
        case 98:
            return raise_stats(it, {stat::agl, stat::atk, stat::mnd}, amount);
        case 99:
            return raise_stats(it, {stat::agl, stat::atk, stat::def}, amount);
        default:
            raise_stats(it, {stat::agl, stat::atk, stat::def, stat::mnd}, amount);
            it.wait += 14;
    }
}

void show_raised_marker(const SkillEffect& it, int stat) {
    BtlDamageReqCtrl(it.app, it.target,
                     {.kind = damage_kind::raised_stat_marker + stat, .wait = it.wait});
}

/// For each stat that is raised by exactly one rank, increases the raise to the amount given by the
/// skill.
void strengthen_one_step_buffs(SkillEffect& it) {
    for (const int stat : {stat::atk, stat::agl, stat::def, stat::mnd, stat::mdef}) {
        if (stat_change(it.app, it.target, stat) != kStatStep) continue;
        set_stat_change(it.app, it.target, stat, it.skill.param1);
        show_raised_marker(it, stat);
        it.wait += 12;
    }
}

void prolong_buffs(SkillEffect& it) {
    GameLib& app = it.app;
    const auto prolonged = [&](std::int8_t turns) {
        return static_cast<std::int8_t>(std::min(turns + it.value, kPermanent));
    };
    for (int stat = 0; stat < stat::count; ++stat) {
        if (stat_change(app, it.target, stat) <= 0) continue;
        const int counter = kStatCounters[stat];
        auto& start = app.btl_stat_chk_start_cnt[it.target][counter];
        auto& end = app.btl_stat_chk_max_cnt[it.target][counter];
        start = prolonged(start);
        end = prolonged(end);
        it.show_message(message::raises_last_longer, 120);
    }
    it.mark_as_hit();
}

/// Copies the actor's raised stats to the target, including their remaining turns.
void copy_actor_buffs(SkillEffect& it) {
    GameLib& app = it.app;
    for (const int stat : {stat::atk, stat::def, stat::agl, stat::mnd}) {
        const int raised = stat_change(app, it.actor, stat), counter = kStatCounters[stat];
        if (raised <= 0 || is_summoned(app, it.target) || it.target == it.actor) continue;
        for (auto* counts :
             {&app.btl_chr_stat_counter, &app.btl_stat_chk_start_cnt, &app.btl_stat_chk_max_cnt}) {
            (*counts)[it.target][counter] = (*counts)[it.actor][counter];
        }
        set_stat_change(app, it.target, stat, raised);
        show_raised_marker(it, stat);
        it.wait += 16;
    }
    it.show_message(message::raises_spread);
    it.mark_as_hit();
}

/// Raises all five stats, but costs the target HP.
void raise_all_for_hp(SkillEffect& it) {
    constexpr int kCostDelayFrames = 85;
    raise_stats(it, {stat::agl, stat::atk, stat::def, stat::mnd, stat::mdef}, it.skill.param1);
    const int cost = BtlHpCalc(it.app.btl_chr_hp_max[it.target], it.skill.param3);
    BtlDamageReqCtrl_O(
        it.app, it.target,
        {.amount = -std::max(1, cost), .kind = damage_kind::non_lethal, .wait = kCostDelayFrames});
    it.show_message(message::all_raised_for_hp, 90);
}

/// Adds a percentage of one stat field (`source`) to another (`target`) for the rest of the battle.
struct StatGrowth {
    StatValuesField source, target;
};
void add_stat_percentage(GameLib& app, int idx, std::initializer_list<StatGrowth> growths,
                         int percent) {
    constexpr int kMaxStatValue = 32'000;
    for (const StatGrowth& growth : growths) {
        std::int16_t& value = (app.*growth.target)[idx];
        const int more = (app.*growth.source)[idx] * percent / 100;
        value = static_cast<std::int16_t>(std::clamp(value + more, -kMaxStatValue, kMaxStatValue));
    }
}

constexpr StatGrowth kAtk{&GameLib::btl_chr_atk, &GameLib::btl_chr_atk2};
constexpr StatGrowth kDef{&GameLib::btl_chr_def, &GameLib::btl_chr_def2};
constexpr StatGrowth kMnd{&GameLib::btl_chr_mnd, &GameLib::btl_chr_mnd2};
constexpr StatGrowth kMdef{&GameLib::btl_chr_mdef, &GameLib::btl_chr_mdef2};
constexpr StatGrowth kAgl{&GameLib::btl_chr_agl, &GameLib::btl_chr_agl2};

void raise_for_battle(SkillEffect& it) {
    const int percent = it.skill.param1;
    if (it.skill.param3 == 98) {
        add_stat_percentage(it.app, it.target, {{&GameLib::btl_chr_atk, &GameLib::btl_chr_atk3}},
                            percent);
        it.show_message(message::attack_rose_for_good, 120);
    } else if (it.skill.param3 == 99) {
        add_stat_percentage(it.app, it.target, {kAtk, kMnd, kAgl}, percent);
        it.show_message(message::three_values_rose_for_good, 90);
    } else {
        add_stat_percentage(it.app, it.target, {kAtk, kDef, kMnd, kAgl, kMdef}, percent);
        it.show_message(message::all_rose_for_good, 90);
    }
}

/// Enrages a battler. With power 1, raises ATK and AGL; with power 2, raises ATK and MND. With any
/// other power, raises AGL and puts the battler out of control.
void enrage_target(SkillEffect& it) {
    constexpr StatGrowth kStronger{&GameLib::btl_chr_atk, &GameLib::btl_chr_atk};
    constexpr StatGrowth kWiser{&GameLib::btl_chr_mnd, &GameLib::btl_chr_mnd};
    constexpr StatGrowth kFaster{&GameLib::btl_chr_agl, &GameLib::btl_chr_agl};
    GameLib& app = it.app;
    it.mark_as_hit();
    if (it.skill.power == 1) {
        add_stat_percentage(app, it.target, {kStronger, kFaster}, 50);
        return it.show_message(message::strength_and_agility_raised);
    }
    if (it.skill.power == 2) {
        add_stat_percentage(app, it.target, {kStronger, kWiser}, it.skill.param1);
        return it.show_message(message::strength_and_mind_raised);
    }
    // AGL isn't raised again if the battler is already enraged.
    if (!(app.btl_chr_flg2[it.target] & battler_flag2::berserk))
        add_stat_percentage(app, it.target, {kFaster}, 40);
    it.give_state({counter::berserk, FlagWord::flags2, battler_flag2::berserk}, kPermanent);
    BtlMessageReq(app, message::lost_reason(BtlChrNameGet(app, it.target, false)), {}, 60);
}

/// Adds a share of an ally's stats to those of the actor. The ally dies.
void absorb_ally(SkillEffect& it) {
    constexpr StatValuesField kAll[] = {&GameLib::btl_chr_agl, &GameLib::btl_chr_atk,
                                        &GameLib::btl_chr_def, &GameLib::btl_chr_mnd,
                                        &GameLib::btl_chr_mdef};
    GameLib& app = it.app;
    for (const StatValuesField field : kAll) {
        StatValues& values = app.*field;
        const int sum = values[it.actor] + it.skill.param1 * values[it.target] / 100;
        values[it.actor] = static_cast<std::int16_t>(std::clamp(sum, -1, 32'000));
    }
    BtlDeathSet(app, it.target, DefeatReason::defeated);
    it.show_message(message::all_raised, 90);
}

/// Reduces the actor's AGL to 0 and makes its whole side deal more damage.
void arm_side(SkillEffect& it) {
    GameLib& app = it.app;
    it.mark_as_hit();
    app.btl_chr_flg2[it.actor] |= battler_flag2::boosts_side_damage;
    app.btl_chr_agl[it.actor] = app.btl_chr_agl2[it.actor] = app.btl_chr_agl3[it.actor] = 0;
    set_stat_change(app, it.actor, stat::agl, 0);
    it.show_message(message::all_friends_hit_harder, 90);
}

constexpr EffectHandler kRaisingHandlers[] = {
    {SkillCode::raises_agl,
     [](SkillEffect& it) { raise_stats(it, {stat::agl}, skill_raise_amount(it)); }},
    {SkillCode::raises_atk,
     [](SkillEffect& it) { raise_stats(it, {stat::atk}, skill_raise_amount(it)); }},
    {SkillCode::raises_def,
     [](SkillEffect& it) { raise_stats(it, {stat::def}, skill_raise_amount(it)); }},
    {SkillCode::raises_mnd,
     [](SkillEffect& it) { raise_stats(it, {stat::mnd}, skill_raise_amount(it)); }},
    {SkillCode::raises_mdef,
     [](SkillEffect& it) { raise_stats(it, {stat::mdef}, skill_raise_amount(it)); }},
    {SkillCode::raises_def_and_mnd,
     [](SkillEffect& it) {
         raise_stats(it, {stat::def, stat::mnd}, skill_raise_amount(it));
     }},
    {SkillCode::raises_atk_and_mnd,
     [](SkillEffect& it) {
         raise_stats(it, {stat::atk, stat::mnd}, it.value);
     }},
    {SkillCode::raises_defences,
     [](SkillEffect& it) {
         raise_stats(it, {stat::def, stat::mdef}, it.value);
     }},
    {SkillCode::raises_atk_and_agl,
     [](SkillEffect& it) {
         const bool first_turn = it.app.btl_chr_turn[it.actor] == 1;
         raise_stats(it, {stat::atk, stat::agl}, first_turn ? kMaxStatChange : it.value);
     }},
    {SkillCode::raises_one_defence,
     [](SkillEffect& it) {
         raise_stats(it, {it.roll_chance(50) ? stat::def : stat::mdef}, it.skill.power);
     }},
    {SkillCode::raises_atk_mnd_and_agl,
     [](SkillEffect& it) {
         raise_stats(it, {stat::atk, stat::mnd, stat::agl}, it.value, 8);
     }},
    {SkillCode::raises_defences_and_agl, raise_defences_and_agl},
    {SkillCode::raises_drawn, raise_random_number_of_stats},
    {SkillCode::raises_two, [](SkillEffect& it) { raise_random_stats(it, 2); }},
    {SkillCode::lifts_raises, strengthen_one_step_buffs},
    {SkillCode::lengthens_raises, prolong_buffs},
    {SkillCode::spreads_raises, copy_actor_buffs},
    {SkillCode::gives_raises_away, copy_actor_buffs},
    {SkillCode::raises_three_or_four, raise_several_stats},
    {SkillCode::raises_all_by_luck,
     [](SkillEffect& it) {
         BtlAllParameterUpSet(it.app, it.target, one_or_two_steps_up(it, 50, kStatStep), it.wait);
         it.mark_as_hit();
         it.wait += 60;
     }},
    {SkillCode::raises_all_variously,
     [](SkillEffect& it) {
         BtlAllParameterRanUpSet(it.app, it.target, it.wait);
         it.mark_as_hit();
     }},
    {SkillCode::raises_all,
     [](SkillEffect& it) {
         const int amount = it.raise_amount(it.skill.param1);
         BtlAllParameterUpSet(it.app, it.target, amount, it.wait);
         if (it.skill.param3 == 100) it.app.two_active_flg = true;
         it.mark_as_hit();
     }},
    {SkillCode::raises_for_blood, raise_all_for_hp},
    {SkillCode::raises_unless_hurt,
     [](SkillEffect& it) {
         GameLib& app = it.app;
         if (app.HpTurnDamFlg) return;
         for (const StatValuesField field :
              {&GameLib::btl_chr_add_agl2, &GameLib::btl_chr_add_str2, &GameLib::btl_chr_add_def2,
               &GameLib::btl_chr_add_mnd2}) {
             auto& value = (app.*field)[it.actor];
             value = static_cast<std::int16_t>(std::min(value + it.skill.param1, 9999));
         }
     }},
    {SkillCode::absorbs_friend, absorb_ally},
    {SkillCode::enrages, enrage_target},
    {SkillCode::raises_for_good, raise_for_battle},
    {SkillCode::own_agl_for_good,
     [](SkillEffect& it) {
         it.app.btl_chr_agl2[it.actor] = 0;
         add_stat_percentage(it.app, it.actor, {kAgl}, it.skill.param1);
         it.show_message(message::speed_rose_for_good, 90);
         it.mark_as_hit();
     }},
    {SkillCode::arms_side, arm_side},
};

}  // namespace

const std::span<const EffectHandler> kStatRaisingEffects{kRaisingHandlers};

}  // namespace seirinki
