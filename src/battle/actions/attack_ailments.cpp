// Attack skill effects that inflict ailments and lower stats.

#include <algorithm>
#include <initializer_list>

#include "battle/actions/ailments.h"
#include "battle/actions/damage_requests.h"
#include "battle/actions/skill_effect.h"
#include "battle/actions/stat_changes.h"
#include "battle/flow/battlers.h"
#include "common/random.h"
#include "data/tables/ailments.h"
#include "data/tables/elements.h"
#include "say/battle.h"
#include "state/battler_marks.h"
#include "state/game_lib.h"

namespace seirinki {
namespace {

constexpr int kNextAilment = 16, kSoon = 8;

void inflict(const SkillEffect& it, int ailment, int chance, int later = 0, bool strong = false) {
    BtlBadStatusSet(it.app, it.target, ailment,
                    {.chance = chance, .wait = it.wait + later, .strong = strong});
    if (ailment == ailment_no::poison && it.app.attack_hit_flg) {
        it.app.btl_poison_set_chr[it.target] = static_cast<std::int16_t>(it.actor);
    }
}

/// Tries to inflict several ailments, which are shown one after another. The skill hits if at least
/// one of them is inflicted.
void inflict_all(const SkillEffect& it, std::initializer_list<int> ailments, int chance,
                 int later = 0, bool strong = false) {
    bool any = false;
    for (const int ailment : ailments) {
        inflict(it, ailment, chance, later, strong);
        any |= it.app.attack_hit_flg;
        later += kSoon;
    }
    it.app.attack_hit_flg = any;
}

void poison(SkillEffect& it) {
    constexpr int kOnlyHunted = 99, kStrong = 100;
    const bool hunted = it.app.btl_chr_flg2[it.target] & mark2::hunted;
    if (it.skill.param3 == kOnlyHunted && !hunted) return;
    const bool strong = it.skill.param3 == kStrong || it.skill.param3 == kOnlyHunted;
    inflict(it, ailment_no::poison, it.value, 0, strong);
}

void paralyse(SkillEffect& it) {
    const bool first = it.skill.effect1 == it.code;
    if (first && it.skill.effect2 == SkillCode::only_against_water &&
        !(it.is_enemy() && it.app.btl_emy_zoku[it.target - it.app.btl_ply_max] == element::water)) {
        return;
    }
    inflict(it, ailment_no::paralysis, it.value);
}

void leave_one(int& points, int& shown) { points = shown = std::min(points, 1); }

/// Applies one of six effects at random: poison, paralysis, sleep, darkness, HP reduced to 1 or EP
/// reduced to 1. The last two are excluded if the skill was reflected to its user.
void draw_misfortune(SkillEffect& it) {
    constexpr int kAilments[] = {ailment_no::poison, ailment_no::paralysis, ailment_no::sleep,
                                 ailment_no::darkness};
    GameLib& app = it.app;
    const int drawn = srnd(app) % (it.target == it.actor ? 4 : 6);
    if (drawn < 4) return inflict(it, kAilments[drawn], 100);
    if (drawn == 4) leave_one(app.btl_chr_hp[it.target], app.btl_chr_hp_write[it.target]);
    if (drawn == 5) leave_one(app.btl_chr_sp[it.target], app.btl_chr_sp_write[it.target]);
    it.hit();
}

void lower(SkillEffect& it, std::initializer_list<int> values, int amount) {
    for (const int value : values) {
        BtlStatusChangeCtrl(
            it.app, it.target,
            {.value = value, .amount = amount, .wait = it.wait, .shows_miss = false});
        it.wait += kNextAilment;
    }
    it.hit();
}

/// Returns the stat change of a skill that lowers a stat. Some skills have a 50 % chance to double
/// it.
int amount_by_luck(const SkillEffect& it) {
    constexpr int kByLuck = 99;
    return it.skill.param3 == kByLuck && it.by_luck(50) ? -2 * it.value : it.lower_amount(it.value);
}

/// Returns the stat change of a skill that lowers a stat: one rank (15 %) with a chance of
/// `chance_of_one` percent, otherwise two.
int ranks_by_luck(const SkillEffect& it, int chance_of_one) {
    return it.by_luck(chance_of_one) ? it.lower_amount(kRank) : -kTopRank;
}

void lower_speed(SkillEffect& it) {
    const bool strong = it.skill.param3 == 100;
    lower(it, {changing::agl}, strong ? ranks_by_luck(it, 50) : it.lower_amount(it.value));
}

void lower_strength(SkillEffect& it) {
    constexpr int kMindToo = 97;
    const int amount = amount_by_luck(it);
    lower(it, {changing::atk}, amount);
    if (it.skill.param3 == kMindToo) lower(it, {changing::mnd}, amount);
}

void lower_defence(SkillEffect& it) {
    const bool breaks = it.skill.effect1 == it.code &&
                        it.skill.effect2 == SkillCode::critical_breaks_def &&
                        it.app.atk_critical_flg;
    lower(it, {changing::def}, breaks ? -kTopRank : amount_by_luck(it));
}

/// Lowers one of two stats by one or two ranks (15 or 30 %). Both the stat and the number of ranks
/// are random.
void lower_one_of(SkillEffect& it, int likely, int other) {
    const int amount = ranks_by_luck(it, it.skill.param3);
    lower(it, {it.by_luck(it.skill.param3) ? likely : other}, amount);
}

/// Lowers the target's MND. Also raises the actor's MND by the same amount, but only once per
/// action.
void take_mind(SkillEffect& it) {
    lower(it, {changing::mnd}, -it.skill.param1);
    if (it.app.oneChkKoukaFlg) return;
    it.app.oneChkKoukaFlg = true;
    BtlStatusChangeCtrl(it.app, it.actor,
                        {.value = changing::mnd, .amount = it.skill.param1, .wait = it.wait});
    it.wait += 14;
    it.hit();
}

/// Whether the target is on the actor's side.
bool is_friend(const SkillEffect& it) { return it.is_enemy() == IsBtlEnemy(it.app, it.actor); }

void change_all(SkillEffect& it, int amount) {
    it.hit();
    if (amount > 0) return BtlAllParameterUpSet(it.app, it.target, amount, it.base);
    BtlAllParameterDownSet(it.app, it.target, -amount, 100, it.base, false, true);
}

void lower_drawn(SkillEffect& it) {
    constexpr int kSteps[] = {20, 35, 65, 90, 100};
    const bool one = it.skill.power == 1 || it.skill.param3 == 99;
    const int luck = one ? 0 : srnd(it.app) % 100;
    auto count = 1 + std::ranges::count_if(kSteps, [&](int step) { return luck >= step; });
    for (; count > 0; --count) {
        const int value = BtlRandomChgStatsGet(it.app, it.target, Movable::down);
        if (value == -1) break;
        it.change(value, it.lower_amount(it.skill.param1));
    }
    it.hit();
}

/// Ailments in the same order as in `GDAT::stat_darw_list`.
constexpr int kDrawnAilments[] = {ailment_no::poison, ailment_no::poison, ailment_no::darkness,
                                  ailment_no::paralysis, ailment_no::sleep};

/// Inflicts on the target every ailment that the actor was given.
void pass_on(SkillEffect& it) {
    constexpr int kSevere = 1;
    bool any = false;
    for (int i = 0; i < 5; ++i) {
        if (!it.app.btl_ijou_huyo_chk[it.actor][i]) continue;
        inflict(it, kDrawnAilments[i], 100, 0, i == kSevere);
        any |= it.app.attack_hit_flg;
        it.wait += kNextAilment;
    }
    it.app.attack_hit_flg = any;
}

/// Turns ailments of the target into their severe forms by inflicting them again. Darkness stays as
/// it is, because a battler that suffers from it is immune to it.
void worsen(SkillEffect& it) {
    constexpr int kWorse[] = {ailment_no::poison, ailment_no::darkness, ailment_no::target};
    int left = std::min(GetIjouRankUpOkNum(it.app, it.target), it.skill.param3);
    if (left <= 0 || !it.by_luck(it.skill.param1)) return;
    for (const int ailment : kWorse) {
        if (left == 0 || !(it.app.btl_chr_stat[it.target] & 1 << ailment)) continue;
        inflict(it, ailment, 100, 0, true);
        --left;
    }
}

/// Removes resistances of the target and inflicts the ailments that they prevented.
void break_resistances(SkillEffect& it) {
    GameLib& app = it.app;
    bool any = false;
    for (int i = 0; i < GDAT::stat_taisei_darw_list.size(); ++i) {
        const int resistance = GDAT::stat_taisei_darw_list[i];
        if (!(app.btl_chr_flg3[it.target] & resistance) || !it.by_luck(it.skill.param1)) continue;
        app.btl_chr_flg3[it.target] &= ~resistance;
        inflict(it, kDrawnAilments[i], 100);
        it.tell(say::resisted_ailment_given);
        it.wait += kSoon;
        any = true;
    }
    app.attack_hit_flg = any;
    it.missed = !any;
}

constexpr EffectRow kFirstAilments[] = {
    {SkillCode::poisons, poison},
    {SkillCode::marks_target,
     [](SkillEffect& it) { inflict(it, ailment_no::target, it.value, 0, it.skill.param3 == 100); }},
    {SkillCode::paralyses, paralyse},
    {SkillCode::seals, [](SkillEffect& it) { inflict(it, ailment_no::seal, it.skill.param1); }},
    {SkillCode::lulls, [](SkillEffect& it) { inflict(it, ailment_no::sleep, it.value); }},
    {SkillCode::confuses, [](SkillEffect& it) { inflict(it, ailment_no::confusion, it.value); }},
    {SkillCode::blinds, [](SkillEffect& it) { inflict(it, ailment_no::darkness, it.value); }},
    {SkillCode::poisons_and_paralyses,
     [](SkillEffect& it) {
         inflict_all(it, {ailment_no::poison, ailment_no::paralysis}, it.value);
     }},
    {SkillCode::slows_poisons_and_paralyses,
     [](SkillEffect& it) {
         lower(it, {changing::agl}, -it.skill.param1);
         inflict_all(it, {ailment_no::poison, ailment_no::paralysis}, it.skill.param2);
         it.hit();
     }},
    {SkillCode::poisons_and_lulls,
     [](SkillEffect& it) {
         inflict_all(it, {ailment_no::poison, ailment_no::sleep}, it.skill.param1);
     }},
    {SkillCode::poisons_and_blinds,
     [](SkillEffect& it) {
         inflict_all(it, {ailment_no::poison, ailment_no::darkness}, 100, 0, true);
     }},
    {SkillCode::draws_misfortune, draw_misfortune},
    {SkillCode::brings_all_ailments,
     [](SkillEffect& it) { BtlAllStatusIjyouSet(it.app, it.target, it.skill.param2, it.at()); }},
    {SkillCode::brings_drawn_ailments,
     [](SkillEffect& it) {
         if (it.by_luck(it.skill.param1)) {
             BtlRandomStatusIjyouSet(it.app, it.target, it.skill.param2, it.at());
         }
     }},
    {SkillCode::lowers_agl, lower_speed},
    {SkillCode::lowers_atk, lower_strength},
    {SkillCode::lowers_def, lower_defence},
    {SkillCode::lowers_mnd,
     [](SkillEffect& it) { lower(it, {changing::mnd}, amount_by_luck(it)); }},
    {SkillCode::lowers_mdef,
     [](SkillEffect& it) {
         const bool strong = it.skill.param3 == 100;
         lower(it, {changing::mdef}, strong ? ranks_by_luck(it, 50) : it.lower_amount(it.value));
     }},
    {SkillCode::lowers_atk_and_mnd,
     [](SkillEffect& it) {
         lower(it, {changing::mnd, changing::atk}, amount_by_luck(it));
     }},
    {SkillCode::lowers_mnd_and_mdef,
     [](SkillEffect& it) {
         lower(it, {changing::mnd, changing::mdef}, it.lower_amount(it.value));
     }},
    {SkillCode::lowers_atk_or_mnd,
     [](SkillEffect& it) { lower_one_of(it, changing::atk, changing::mnd); }},
    {SkillCode::lowers_def_or_mdef,
     [](SkillEffect& it) { lower_one_of(it, changing::def, changing::mdef); }},
    {SkillCode::may_lower_a_defence,
     [](SkillEffect& it) {
         if (!it.by_luck(it.skill.param3)) return;
         const int value = it.by_luck(50) ? changing::def : changing::mdef;
         lower(it, {value}, it.lower_amount(it.value));
     }},
    {SkillCode::takes_mnd, take_mind},
    {SkillCode::lowers_def_of_enemies,
     [](SkillEffect& it) {
         if (it.is_enemy()) return lower(it, {changing::def}, -it.skill.param1);
         it.change(changing::atk, it.skill.param1, kNextAilment);
         it.hit();
     }},
    {SkillCode::lowers_atk_and_agl,
     [](SkillEffect& it) {
         lower(it, {changing::atk, changing::agl}, -it.value);
     }},
    {SkillCode::lowers_atk_mnd_and_agl,
     [](SkillEffect& it) {
         if (it.skill.param3 != 100) return;
         const int chance = it.skill.param1;
         lower(it, {changing::atk}, ranks_by_luck(it, 100 - chance));
         lower(it, {changing::mnd}, ranks_by_luck(it, 100 - chance));
         lower(it, {changing::agl}, ranks_by_luck(it, chance));
     }},
};

constexpr EffectRow kSecondAilments[] = {
    {SkillCode::lowers_all,
     [](SkillEffect& it) { change_all(it, it.lower_amount(it.skill.param1)); }},
    {SkillCode::raises_friends_lowers_foes,
     [](SkillEffect& it) { change_all(it, is_friend(it) ? it.skill.power : -it.skill.power); }},
    {SkillCode::changes_atk_and_def,
     [](SkillEffect& it) {
         const int amount = is_friend(it) ? it.skill.param1 : -it.skill.param1;
         it.change(changing::atk, amount);
         it.change(changing::def, amount);
         it.hit();
     }},
    {SkillCode::lowers_drawn, lower_drawn},
    {SkillCode::lowers_all_variously,
     [](SkillEffect& it) {
         BtlAllParameterRanDownSet(it.app, it.target, it.wait);
         it.hit();
     }},
    {SkillCode::worsens_ailments, worsen},
    {SkillCode::passes_ailments_on, pass_on},
    {SkillCode::breaks_resistances, break_resistances},
};

}  // namespace

const std::span<const EffectRow> kAilmentEffects{kFirstAilments};
const std::span<const EffectRow> kWeakeningEffects{kSecondAilments};

}  // namespace seirinki
