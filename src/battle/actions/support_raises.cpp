// Support skill effects that raise stats, for a few turns or for the rest of the battle.

#include <algorithm>
#include <initializer_list>

#include "battle/actions/damage_requests.h"
#include "battle/actions/skill_effect.h"
#include "battle/actions/stat_changes.h"
#include "battle/flow/battlers.h"
#include "battle/flow/defeat.h"
#include "battle/flow/messages.h"
#include "common/random.h"
#include "data/tables/ailments.h"
#include "data/tables/battle_commands.h"
#include "data/tables/skill_lists.h"
#include "say/battle.h"
#include "state/battler_marks.h"
#include "state/game_lib.h"

namespace seirinki {
namespace {

using BattlerValues = Array<std::int16_t, 15>;
using ValueLayer = BattlerValues GameLib::*;

/// Returns the amount by which a skill raises a stat. Some skills have a 50 % chance to double it,
/// up to two ranks. Otherwise, equipment may increase it.
int amount_of(const SkillEffect& it) {
    // `param3` selects where the amount comes from: 99 reads `param1`, everything else reads
    // `power`. The roll below happens only for 98. If it succeeds, the function returns at once,
    // so the doubled amount is capped at `kTopRank` and skips `raise_amount`; if it fails, plain
    // `power` goes through `raise_amount` like any other skill.
    constexpr int kByParameter = 99, kByLuck = 98;
    const int amount = it.skill.param3 == kByParameter ? it.skill.param1 : it.skill.power;
    if (it.skill.param3 == kByLuck && it.by_luck(50)) return std::min(2 * amount, kTopRank);
    return it.raise_amount(amount);
}

// Applies one amount to each listed stat in order, and calls `hit` once after the loop however
// many stats there are. `end` is passed straight on to `change`; a row that needs something other
// than 5 has to name it.
void raise(SkillEffect& it, std::initializer_list<int> values, int amount, int end = 5) {
    for (const int value : values) it.change(value, amount, 14, end);
    it.hit();
}

/// Raises a random stat that isn't at its limit yet, `count` times in a row.
void raise_drawn(SkillEffect& it, int count) {
    // Each pass makes a new draw instead of picking distinct stats up front, so nothing here keeps
    // the same stat from being drawn twice.
    for (int i = 0; i < count; ++i) {
        const int value = BtlRandomChgStatsGet(it.app, it.target, Movable::up);
        // -1 means that no stat could be drawn. The loop stops, but the skill still counts as a
        // hit, even if nothing was raised.
        if (value == -1) break;
        it.change(value, it.raise_amount(it.skill.power));
    }
    it.hit();
}

/// Raises a random stat, one to six times in a row.
void raise_by_luck(SkillEffect& it) {
    // Each threshold reached adds one raise to the first: luck below 30 gives one, 30 to 64 two,
    // 65 to 84 three, 85 to 94 four, 95 to 99 five, and 100 or more six. A roll modulo 100 stays
    // below 100, so six raises need the bonus below.
    constexpr int kSteps[] = {30, 65, 85, 95, 100};
    // With 99, no roll is made and luck stays 0, which always means exactly one raise.
    int luck = it.skill.param3 == 99 ? 0 : srnd(it.app) % 100;
    // The bonus shifts the whole roll: a 0 becomes 30 and gives two raises, and a 70 becomes 100
    // and gives all six.
    if (it.skill.param3 == 98) luck += 30;
    const auto passed = std::ranges::count_if(kSteps, [&](int step) { return luck >= step; });
    raise_drawn(it, static_cast<int>(passed) + 1);
}

/// Returns the amount by which a skill raises a stat: `one_rank` with a chance of `chance` percent,
/// otherwise two ranks.
int rank_by_luck(const SkillEffect& it, int chance, int one_rank) {
    // `chance` belongs to the first amount, so a higher value makes `kTopRank` rarer. Only the
    // first amount passes through `raise_amount`.
    return it.by_luck(chance) ? it.raise_amount(one_rank) : kTopRank;
}

// Rolls separately for each of the three stats, so one use can mix both outcomes. `param1` is the
// chance of the lower amount; that amount is `power` for DEF and MDEF, but always `kRank` for AGL.
void raise_defences(SkillEffect& it) {
    // Any other `param3` leaves before `hit`, so nothing changes and no hit is recorded here.
    if (it.skill.param3 != 100) return;
    it.change(changing::def, rank_by_luck(it, it.skill.param1, it.skill.power));
    it.change(changing::mdef, rank_by_luck(it, it.skill.param1, it.skill.power));
    it.change(changing::agl, rank_by_luck(it, it.skill.param1, kRank));
    it.hit();
}

// AGL and ATK are part of every set. `param3` decides what joins them: 97 adds MDEF, 98 MND, 99
// DEF, and anything else both DEF and MND. All stats of a set get the same amount.
void raise_three_or_four(SkillEffect& it) {
    const int amount = it.raise_amount(it.value);
    switch (it.skill.param3) {
        case 97:
            return raise(it, {changing::agl, changing::atk, changing::mdef}, amount);
        case 98:
            return raise(it, {changing::agl, changing::atk, changing::mnd}, amount);
        case 99:
            return raise(it, {changing::agl, changing::atk, changing::def}, amount);
        default:
            raise(it, {changing::agl, changing::atk, changing::def, changing::mnd}, amount);
            // Only the four-stat set gets here, since the other cases return. Its longer run of
            // changes adds 14 to the delay.
            it.wait += 14;
    }
}

// Shows the mark for a raised stat. Its kind is `raised_mark` plus the stat's number, so the kinds
// must stay in the same order as the stats in `changing`. The function doesn't advance `wait`;
// callers do that to show marks one after another.
void show_raise(const SkillEffect& it, int value) {
    BtlDamageReqCtrl(it.app, it.target,
                     {.kind = damage_kind::raised_mark + value, .wait = it.wait});
}

/// For each stat that is raised by exactly one rank, increases the raise to the amount given by the
/// skill.
void lift_raised(SkillEffect& it) {
    for (const int value :
         {changing::atk, changing::agl, changing::def, changing::mnd, changing::mdef}) {
        // The comparison is for equality, so an unchanged or lowered stat is skipped, and so is
        // one that is already at `kTopRank`.
        if (change_of(it.app, it.target, value) != kRank) continue;
        set_change(it.app, it.target, value, it.skill.param1);
        show_raise(it, value);
        // Advancing the delay after showing the mark puts the next one 12 later. Skipped stats
        // leave no gap.
        it.wait += 12;
    }
}

// Lengthens every raise the target has by `it.value` turns and leaves lowered stats alone. The
// skill counts as a hit even if no stat is raised.
void lengthen_raises(SkillEffect& it) {
    GameLib& app = it.app;
    // The sum is limited to `kForGood` before it is narrowed to eight bits, so a long raise can't
    // wrap around. With a value of 2, 3 turns become 5, and a raise that already lasts for good
    // stays as it is.
    const auto longer = [&](std::int8_t turns) {
        return static_cast<std::int8_t>(std::min(turns + it.value, kForGood));
    };
    for (int value = 0; value < changing::count; ++value) {
        if (change_of(app, it.target, value) <= 0) continue;
        // The counter arrays aren't indexed by stat number; `kChangeCounters` translates one into
        // the other.
        const int counter = kChangeCounters[value];
        auto& start = app.btl_stat_chk_start_cnt[it.target][counter];
        auto& end = app.btl_stat_chk_max_cnt[it.target][counter];
        // Both limits move by the same number of turns, so the distance between them stays the
        // same unless the cap is reached.
        start = longer(start);
        end = longer(end);
        it.tell(say::raises_last_longer, 120);
    }
    it.hit();
}

/// Copies the actor's raised stats to the target, including their remaining turns.
void spread_raises(SkillEffect& it) {
    GameLib& app = it.app;
    // MDEF isn't in this list, so a raise of the actor's MDEF isn't passed on.
    for (const int value : {changing::atk, changing::def, changing::agl, changing::mnd}) {
        const int raised = change_of(app, it.actor, value), counter = kChangeCounters[value];
        // The last two conditions don't depend on the stat: a summoned target or the actor itself
        // receives nothing at all, though the message and the hit after the loop still follow.
        if (raised <= 0 || is_summoned(app, it.target) || it.target == it.actor) continue;
        // The count and both of its limits are copied together. Copying only some would mix the
        // actor's limits with the target's own count and change how long the raise lasts.
        for (auto* counts :
             {&app.btl_chr_stat_counter, &app.btl_stat_chk_start_cnt, &app.btl_stat_chk_max_cnt}) {
            (*counts)[it.target][counter] = (*counts)[it.actor][counter];
        }
        // The target's own change is replaced, not combined. A target at two ranks goes down to
        // one if the actor has only one.
        set_change(app, it.target, value, raised);
        show_raise(it, value);
        it.wait += 16;
    }
    it.tell(say::raises_spread);
    it.hit();
}

/// Raises all five stats, but costs the target HP.
void raise_for_blood(SkillEffect& it) {
    constexpr int kPaid = 85;
    raise(it, {changing::agl, changing::atk, changing::def, changing::mnd, changing::mdef},
          it.skill.param1);
    // The cost is based on the maximum HP, so it doesn't shrink as the target gets hurt. The
    // request below takes it as a negative amount and charges at least 1, even if the calculation
    // gives 0.
    const int cost = BtlHpCalc(it.app.btl_chr_hp_max[it.target], it.skill.param3);
    BtlDamageReqCtrl_O(it.app, it.target,
                       {.amount = -std::max(1, cost), .kind = damage_kind::gentle, .wait = kPaid});
    it.tell(say::all_raised_for_hp, 90);
}

/// Adds a percentage of one stat field (`from`) to another (`to`) for the rest of the battle.
struct OwnGrowth {
    // Each pointer names a whole stat array in `GameLib`, not one battler's value, so the same
    // pair works for every battler index. Both may name the same array.
    ValueLayer from, to;
};
void grow(GameLib& app, int idx, std::initializer_list<OwnGrowth> growths, int percent) {
    constexpr int kMost = 32'000;
    for (const OwnGrowth& growth : growths) {
        std::int16_t& value = (app.*growth.to)[idx];
        // The share is calculated before `value` is written, so it is right even if `from` and
        // `to` are the same array. The division drops fractions: 50 % of 55 adds 27.
        const int more = (app.*growth.from)[idx] * percent / 100;
        // The sum is an `int` and must be limited before the cast, since a 16-bit value can't hold
        // more than 32,767. For example, 30,000 plus 15,000 is stored as 32,000.
        value = static_cast<std::int16_t>(std::clamp(value + more, -kMost, kMost));
    }
}

// These pairs read a base stat and write to a separate array, so repeated use adds the same amount
// each time. With ATK 100 and 20 %, `btl_chr_atk2` goes from 0 to 20, then to 40.
constexpr OwnGrowth kAtk{&GameLib::btl_chr_atk, &GameLib::btl_chr_atk2};
constexpr OwnGrowth kDef{&GameLib::btl_chr_def, &GameLib::btl_chr_def2};
constexpr OwnGrowth kMnd{&GameLib::btl_chr_mnd, &GameLib::btl_chr_mnd2};
constexpr OwnGrowth kMdef{&GameLib::btl_chr_mdef, &GameLib::btl_chr_mdef2};
constexpr OwnGrowth kAgl{&GameLib::btl_chr_agl, &GameLib::btl_chr_agl2};

void grow_for_good(SkillEffect& it) {
    const int percent = it.skill.param1;
    if (it.skill.param3 == 98) {
        // This growth goes to `btl_chr_atk3`, which keeps it apart from what `kAtk` adds to
        // `btl_chr_atk2`.
        grow(it.app, it.target, {{&GameLib::btl_chr_atk, &GameLib::btl_chr_atk3}}, percent);
        it.tell(say::attack_rose_for_good, 120);
    } else if (it.skill.param3 == 99) {
        grow(it.app, it.target, {kAtk, kMnd, kAgl}, percent);
        it.tell(say::three_values_rose_for_good, 90);
    } else {
        grow(it.app, it.target, {kAtk, kDef, kMnd, kAgl, kMdef}, percent);
        it.tell(say::all_rose_for_good, 90);
    }
}

/// Enrages a battler. With power 1, raises ATK and AGL; with power 2, raises ATK and MND. With any
/// other power, raises AGL and puts the battler out of control.
void enrage(SkillEffect& it) {
    // Unlike the shared pairs above, these write back to the stat they read, so repeated raises
    // build on each other: at 50 %, 100 becomes 150, then 225.
    constexpr OwnGrowth kStronger{&GameLib::btl_chr_atk, &GameLib::btl_chr_atk};
    constexpr OwnGrowth kWiser{&GameLib::btl_chr_mnd, &GameLib::btl_chr_mnd};
    constexpr OwnGrowth kFaster{&GameLib::btl_chr_agl, &GameLib::btl_chr_agl};
    GameLib& app = it.app;
    it.hit();
    if (it.skill.power == 1) {
        grow(app, it.target, {kStronger, kFaster}, 50);
        return it.tell(say::strength_and_agility_raised);
    }
    if (it.skill.power == 2) {
        grow(app, it.target, {kStronger, kWiser}, it.skill.param1);
        return it.tell(say::strength_and_mind_raised);
    }
    // AGL isn't raised again if the battler is already enraged.
    if (!(app.btl_chr_flg2[it.target] & mark2::berserk)) grow(app, it.target, {kFaster}, 40);
    // This has to come after the check for `berserk` above, because it gives that very mark. In
    // the opposite order, AGL wouldn't rise the first time either.
    it.give({counter::berserk, Word::marks2, mark2::berserk}, kForGood);
    BtlMessageReq(app, say::lost_reason(BtlChrNameGet(app, it.target, false)), {}, 60);
}

/// Adds a share of an ally's stats to those of the actor. The ally dies.
void absorb_friend(SkillEffect& it) {
    constexpr ValueLayer kAll[] = {&GameLib::btl_chr_agl, &GameLib::btl_chr_atk,
                                   &GameLib::btl_chr_def, &GameLib::btl_chr_mnd,
                                   &GameLib::btl_chr_mdef};
    GameLib& app = it.app;
    for (const ValueLayer layer : kAll) {
        BattlerValues& values = app.*layer;
        // For an actor with 300, an ally with 200 and a `param1` of 50, the new value is 400. The
        // sum is an `int`, so it can be limited before it is stored in 16 bits.
        const int sum = values[it.actor] + it.skill.param1 * values[it.target] / 100;
        values[it.actor] = static_cast<std::int16_t>(std::clamp(sum, -1, 32'000));
    }
    // The ally falls only after its stats have been read, so the loop doesn't depend on what a
    // defeat does to them.
    BtlDeathSet(app, it.target, Defeat::fallen);
    it.tell(say::all_raised, 90);
}

/// Reduces the actor's AGL to 0 and makes its whole side deal more damage.
void arm(SkillEffect& it) {
    GameLib& app = it.app;
    it.hit();
    app.btl_chr_flg2[it.actor] |= mark2::armed;
    // Clearing all three arrays also removes growth kept apart from the base stat, such as what
    // `kAgl` adds. The rank change is stored separately and needs its own reset below.
    app.btl_chr_agl[it.actor] = app.btl_chr_agl2[it.actor] = app.btl_chr_agl3[it.actor] = 0;
    set_change(app, it.actor, changing::agl, 0);
    it.tell(say::all_friends_hit_harder, 90);
}

// Links each skill code to its effect. The rows differ in where the amount comes from: `amount_of`
// applies the special cases of `param3`, while rows that pass `it.value` or `power` directly skip
// them.
constexpr EffectRow kRaiseRows[] = {
    {SkillCode::raises_agl, [](SkillEffect& it) { raise(it, {changing::agl}, amount_of(it)); }},
    {SkillCode::raises_atk, [](SkillEffect& it) { raise(it, {changing::atk}, amount_of(it)); }},
    {SkillCode::raises_def, [](SkillEffect& it) { raise(it, {changing::def}, amount_of(it)); }},
    {SkillCode::raises_mnd, [](SkillEffect& it) { raise(it, {changing::mnd}, amount_of(it)); }},
    {SkillCode::raises_mdef, [](SkillEffect& it) { raise(it, {changing::mdef}, amount_of(it)); }},
    {SkillCode::raises_def_and_mnd,
     [](SkillEffect& it) {
         raise(it, {changing::def, changing::mnd}, amount_of(it));
     }},
    {SkillCode::raises_atk_and_mnd,
     [](SkillEffect& it) {
         raise(it, {changing::atk, changing::mnd}, it.value);
     }},
    {SkillCode::raises_defences,
     [](SkillEffect& it) {
         raise(it, {changing::def, changing::mdef}, it.value);
     }},
    {SkillCode::raises_atk_and_agl,
     [](SkillEffect& it) {
         // While the actor's turn count is 1, both stats get `kTopRank` regardless of `it.value`.
         const bool first_turn = it.app.btl_chr_turn[it.actor] == 1;
         raise(it, {changing::atk, changing::agl}, first_turn ? kTopRank : it.value);
     }},
    {SkillCode::raises_one_defence,
     [](SkillEffect& it) {
         raise(it, {it.by_luck(50) ? changing::def : changing::mdef}, it.skill.power);
     }},
    {SkillCode::raises_atk_mnd_and_agl,
     [](SkillEffect& it) {
         raise(it, {changing::atk, changing::mnd, changing::agl}, it.value, 8);
     }},
    {SkillCode::raises_defences_and_agl, raise_defences},
    {SkillCode::raises_drawn, raise_by_luck},
    {SkillCode::raises_two, [](SkillEffect& it) { raise_drawn(it, 2); }},
    {SkillCode::lifts_raises, lift_raised},
    {SkillCode::lengthens_raises, lengthen_raises},
    {SkillCode::spreads_raises, spread_raises},
    {SkillCode::gives_raises_away, spread_raises},
    {SkillCode::raises_three_or_four, raise_three_or_four},
    {SkillCode::raises_all_by_luck,
     [](SkillEffect& it) {
         // A single roll decides for all stats together, unlike in `raise_defences`. The current
         // delay is handed over before 60 is added to it.
         BtlAllParameterUpSet(it.app, it.target, rank_by_luck(it, 50, kRank), it.wait);
         it.hit();
         it.wait += 60;
     }},
    {SkillCode::raises_all_variously,
     [](SkillEffect& it) {
         BtlAllParameterRanUpSet(it.app, it.target, it.wait);
         it.hit();
     }},
    {SkillCode::raises_all,
     [](SkillEffect& it) {
         const int amount = it.raise_amount(it.skill.param1);
         BtlAllParameterUpSet(it.app, it.target, amount, it.wait);
         if (it.skill.param3 == 100) it.app.two_active_flg = true;
         it.hit();
     }},
    {SkillCode::raises_for_blood, raise_for_blood},
    {SkillCode::raises_unless_hurt,
     [](SkillEffect& it) {
         GameLib& app = it.app;
         // If the flag is set, the effect ends without raising anything or recording a hit.
         if (app.HpTurnDamFlg) return;
         for (const ValueLayer layer : {&GameLib::btl_chr_add_agl2, &GameLib::btl_chr_add_str2,
                                        &GameLib::btl_chr_add_def2, &GameLib::btl_chr_add_mnd2}) {
             auto& value = (app.*layer)[it.actor];
             // The bonus adds up with each use but stops at 9,999: 9,950 plus 100 is stored as
             // 9,999.
             value = static_cast<std::int16_t>(std::min(value + it.skill.param1, 9999));
         }
     }},
    {SkillCode::absorbs_friend, absorb_friend},
    {SkillCode::enrages, enrage},
    {SkillCode::raises_for_good, grow_for_good},
    {SkillCode::own_agl_for_good,
     [](SkillEffect& it) {
         // `grow` adds to what is already there, so clearing the value first keeps repeated uses
         // from adding up. With AGL 200 and 30 %, the bonus is 60 after every use.
         it.app.btl_chr_agl2[it.actor] = 0;
         grow(it.app, it.actor, {kAgl}, it.skill.param1);
         it.tell(say::speed_rose_for_good, 90);
         it.hit();
     }},
    {SkillCode::arms_side, arm},
};

}  // namespace

const std::span<const EffectRow> kRaisingEffects{kRaiseRows};

}  // namespace seirinki
