#include "battle/actions/after_skills.h"

#include <algorithm>
#include <string>
#include <utility>

#include "battle/actions/ailments.h"
#include "battle/actions/changes.h"
#include "battle/actions/counters.h"
#include "battle/actions/damage.h"
#include "battle/actions/damage_requests.h"
#include "battle/actions/isolation.h"
#include "battle/actions/learned_skills.h"
#include "battle/actions/living.h"
#include "battle/actions/skill_rows.h"
#include "battle/actions/stat_changes.h"
#include "battle/actions/turn_speed.h"
#include "battle/flow/battler_effects.h"
#include "battle/flow/battlers.h"
#include "battle/flow/defeat.h"
#include "battle/flow/enemy_areas.h"
#include "battle/flow/messages.h"
#include "battle/flow/targets.h"
#include "common/random.h"
#include "data/tables/skills.h"
#include "effects/battle_effects.h"
#include "party/roster.h"
#include "party/skills.h"
#include "party/worn.h"
#include "say/battle.h"
#include "state/battler_marks.h"
#include "state/game_lib.h"

namespace seirinki {
namespace {

constexpr int kNextRaise = 14, kShort = 12;

/// Data that all effects at the end of an action use: the battler that acted, the delay of the next
/// effect, and whether the battle has to wait for any effect.
struct End {
    GameLib& app;
    int actor;
    SkillRow skill;
    int wait;
    SkillCode code = SkillCode::none;
    int value = 0;
    bool shows = false;

    int worn(WornEffect effect) const { return soubi_kouka_chk(app, actor, effect); }
    bool by_luck(int chance) const { return srnd(app) % 100 < chance; }
    int raise_amount(int amount) const {
        return amount == kRank && worn(WornEffect::raises_more) ? kTopRank : amount;
    }
    /// Raises a stat. Returns whether the stat has changed; only then is the next effect delayed.
    bool raise(int idx, int which, int amount, int next = kNextRaise, int end = 5) {
        BtlStatusChangeCtrl(app, idx, {.value = which, .amount = amount, .wait = wait, .end = end});
        if (!app.attack_hit_flg) return false;
        wait += next;
        return shows = true;
    }
    void hurt(int amount, int kind, const char* text) {
        BtlDamageReqCtrl_O(app, actor,
                           {.amount = -std::max(1, amount), .kind = kind, .wait = wait + 15});
        BtlMessageReq(app, text, {}, 90);
        wait += kShort;
        shows = true;
    }
    bool is_beside(int idx) const {
        return idx != actor && app.btl_chr_hp_write[idx] > 0 &&
               IsBtlAreaRinsetu(app.btl_chr_area[actor], app.btl_chr_area[idx]);
    }
};

/// Calls `visit` with each battler on the actor's side.
template <class Visit>
void for_each_friend(const End& it, Visit visit) {
    const bool party = IsBtlChr(it.app, it.actor);
    const int end = party ? it.app.btl_ply_max : it.app.btl_chr_max;
    for (int idx = party ? 0 : it.app.btl_ply_max; idx < end; ++idx) visit(idx);
}
template <class Visit>
void for_each_living_friend(const End& it, Visit visit) {
    for_each_friend(it, [&](int idx) {
        if (it.app.btl_chr_hp_write[idx] > 0) visit(idx);
    });
}

void heal_everybody(End& it) {
    for_each_living_friend(it, [&](int idx) {
        BtlDamageReqCtrl_O(it.app, idx, {.amount = it.app.btl_chr_hp_max[idx], .wait = it.wait});
        it.wait += kShort;
    });
    it.shows = true;
}

void hasten(End& it, int idx) { BtlSkillKasokuSet(it.app, idx, it.app.selectSkillIdx, it.code); }

void raise_mind(End& it) {
    const bool by_luck = it.skill.param3 == 100 || it.skill.param3 == 99;
    const bool two_ranks = by_luck && it.by_luck(50);
    const int amount = two_ranks ? kTopRank : it.raise_amount(by_luck ? kRank : it.value);
    it.raise(it.actor, changing::mnd, amount, kShort);
    if (it.skill.param3 == 99 || it.skill.param3 == 98) {
        it.raise(it.actor, changing::agl, amount, kShort);
    }
}

void raise_partner(End& it) {
    constexpr int kPartner = 2;
    const int idx = hen_tairetu_idx_get(it.app, kPartner);
    if (idx >= 0 && it.app.btl_chr_hp_write[idx] > 0) {
        it.raise(idx, changing::atk, it.raise_amount(it.value));
    }
}

struct EndRow {
    SkillCode code;
    void (*apply)(End& it);
};

/// Effects that only apply after skills, and only if the user is still alive.
constexpr EndRow kAfterSkill[] = {
    {SkillCode::costs_hp,
     [](End& it) {
         it.hurt(BtlHpCalc(it.app.btl_chr_hp_max[it.actor], it.skill.param3), damage_kind::gentle,
                 say::hurt_by_own_skill);
     }},
    {SkillCode::costs_half_ep,
     [](End& it) {
         it.hurt(it.app.btl_chr_sp_max[it.actor] / 2, damage_kind::skill_ep,
                 say::half_ep_by_own_skill);
     }},
    {SkillCode::heals_side, heal_everybody},
    {SkillCode::hastens_friends,
     [](End& it) {
         for_each_friend(it, [&](int idx) {
             if (idx != it.actor) hasten(it, idx);
         });
     }},
    {SkillCode::raises_defences_of_side,
     [](End& it) {
         for_each_living_friend(it, [&](int idx) {
             it.raise(idx, changing::def, it.value);
             it.raise(idx, changing::mdef, it.value);
         });
     }},
    {SkillCode::hastens_neighbours_afterwards,
     [](End& it) {
         for_each_living_friend(it, [&](int idx) {
             if (it.is_beside(idx)) hasten(it, idx);
         });
     }},
    {SkillCode::raises_partner, raise_partner},
    {SkillCode::raises_own_agl_and_atk,
     [](End& it) {
         it.raise(it.actor, changing::agl, it.skill.param1);
         it.raise(it.actor, changing::atk, it.skill.param1, kNextRaise, 8);
     }},
    {SkillCode::paralyses_user,
     [](End& it) { BtlBadStatusSet(it.app, it.actor, ailment_no::paralysis, {.wait = it.wait}); }},
    {SkillCode::raises_own_agl,
     [](End& it) { it.raise(it.actor, changing::agl, it.raise_amount(it.value), kShort); }},
    {SkillCode::raises_own_agl_by_luck,
     [](End& it) {
         const int amount = it.by_luck(50) ? kTopRank : it.raise_amount(it.value);
         it.raise(it.actor, changing::agl, amount, kShort);
     }},
    {SkillCode::raises_own_atk,
     [](End& it) { it.raise(it.actor, changing::atk, it.raise_amount(it.value), kShort); }},
    {SkillCode::raises_own_def,
     [](End& it) { it.raise(it.actor, changing::def, it.raise_amount(it.value), kShort); }},
    {SkillCode::raises_own_mdef,
     [](End& it) { it.raise(it.actor, changing::mdef, it.raise_amount(it.value), kShort); }},
    {SkillCode::raises_own_mnd, raise_mind},
};

void raise_neighbours(End& it) {
    for_each_living_friend(it, [&](int idx) {
        if (!it.is_beside(idx) || is_summoned(it.app, idx)) return;
        if (it.skill.param3 == 99) {
            it.raise(idx, it.by_luck(50) ? changing::def : changing::mdef, it.value);
            return;
        }
        it.raise(idx, changing::def, it.value);
        it.raise(idx, changing::mdef, it.value);
    });
}

void ready_next_damage(End& it) {
    constexpr int kCompanions = 100;
    for_each_friend(it, [&](int idx) {
        const bool chosen =
            it.skill.param3 == kCompanions ? is_summoned(it.app, idx) : idx == it.actor;
        if (!chosen) return;
        it.app.BtlNextDamUpValue[idx] = it.value;
        it.app.btl_chr_flg3[idx] |= mark3::next_damage_up;
        BtlStatusCounterSet(it.app, idx, counter::next_damage_up, 2, 2);
    });
}

constexpr EndRow kAfterAny[] = {
    {SkillCode::gives_raises_away, [](End& it) { BtlStatUpDelete(it.app, it.actor); }},
    {SkillCode::harder_if_repeated,
     [](End& it) {
         it.app.btl_chr_flg2[it.actor] |= mark2::harder_if_repeated;
         BtlStatusCounterSet(it.app, it.actor, counter::harder_if_repeated, 2, 2);
     }},
    {SkillCode::raises_own_two,
     [](End& it) {
         for (int i = 0; i < 2; ++i) {
             const int value = BtlRandomChgStatsGet(it.app, it.actor, Movable::up);
             if (value == -1) return;
             it.raise(it.actor, value, it.raise_amount(it.skill.param1));
         }
     }},
    {SkillCode::raises_neighbours, raise_neighbours},
    {SkillCode::next_damage_afterwards, ready_next_damage},
};

template <std::size_t Count>
void end_from(const EndRow (&rows)[Count], End& it) {
    const auto row = std::ranges::find(rows, it.code, &EndRow::code);
    if (row != std::end(rows)) row->apply(it);
}

/// Kills the actor if its skill costs its life, or if its countdown to death has ended. Some skills
/// give the actor several extra actions in exchange for its life; it then falls after the last of
/// them.
void fall_after(End& it) {
    constexpr int kSilent = 99;
    GameLib& app = it.app;
    const bool spent = app.renzokuKoudouDeathFlg && app.renzoku_koudou_cnt == 0;
    const bool sacrifice = it.code == SkillCode::costs_life;
    if (!app.countDownDeathFlg && !spent && !sacrifice) return;
    BtlDeathSet(app, it.actor, Defeat::fallen);
    if (app.renzokuKoudouDeathFlg) {
        BtlMessageReq2(app, say::fell_by_recoil, 90);
    } else if (sacrifice && it.skill.param3 != kSilent) {
        BtlMessageReq2(app, say::fell_by_own_skill, 90);
    }
    app.countDownDeathFlg = app.renzokuKoudouDeathFlg = false;
}

void apply_codes(End& it) {
    const int command = it.app.btl_com_dat;
    const bool skill = command == command::energy_skill || command == command::body_skill;
    const std::pair<SkillCode, int> codes[] = {{it.skill.effect1, it.skill.param1},
                                               {it.skill.effect2, it.skill.param2}};
    for (const auto& [code, value] : codes) {
        it.code = code;
        it.value = value;
        if (skill && !(it.app.other_flg & action_mark::no_wait_change)) end_from(kAfterSkill, it);
        fall_after(it);
        end_from(kAfterAny, it);
    }
}

void reward_critical(End& it) {
    if (!it.app.atk_critical_flg) return;
    if (const int percent = it.worn(WornEffect::critical_hastens_all)) {
        for (int idx = 0; idx < BtlPlayerMaxGet(it.app); ++idx) {
            BtlKasokuSet(it.app, idx, percent);
        }
        it.shows = true;
    }
    if (const int amount = it.worn(WornEffect::critical_raises_wearer)) {
        const int value = BtlRandomChgStatsGet(it.app, it.actor, Movable::up);
        if (value != -1) it.raise(it.actor, value, amount, 0);
    }
}

/// Increases the ATK of a battler whose equipment makes it stronger with every action. The total
/// bonus is limited to 100 % of its ATK.
void grow_attack(End& it) {
    constexpr int kMost = 100;
    GameLib& app = it.app;
    const int step = it.worn(WornEffect::atk_grows_by_action);
    int& grown = app.AtkPerUpValue[it.actor];
    if (!step || grown >= kMost) return;
    const int before = grown * app.btl_chr_atk[it.actor] / 100;
    grown = std::min(grown + step, kMost);
    const int after = grown * app.btl_chr_atk[it.actor] / 100;
    app.btl_chr_atk2[it.actor] = static_cast<std::int16_t>(
        std::clamp(app.btl_chr_atk2[it.actor] + after - before, -32'000, 32'000));
}

/// Makes a battler lose its next two turns after it has used up its additional actions.
void exhaust(End& it) {
    constexpr int kReleasedLimiter = 130;
    GameLib& app = it.app;
    const int idx = app.atc_end_idx;
    if (!is_battler(idx) || app.renzoku_koudou_cnt != 0) return;
    if (!(app.btl_chr_flg2[idx] & mark2::more_actions)) return;
    app.btl_chr_flg2[idx] &= ~(mark2::more_actions | mark2::two_actions);
    app.action_two_flg[idx] = false;
    app.active_taiki[idx] = 2;
    BtlMessageReq2(app, say::recoil_stops(GetSkillName(kReleasedLimiter)), 90);
}

/// Swaps the slowest enemy and the target in the turn order.
void swap_order(End& it) {
    GameLib& app = it.app;
    const int target = app.btl_tag_set_tbl[0];
    if (!is_battler(target) || BtlLivingCountGet(app, Living::enemies) < 2) return;
    if (!it.by_luck(it.skill.param2)) return;
    auto& counters = app.btl_act_que_time_cnt;
    int slowest = app.btl_ply_max;
    for (int idx = slowest; idx < app.btl_chr_max; ++idx) {
        if (counters[idx] >= counters[slowest]) slowest = idx;
    }
    std::swap(counters[slowest], counters[target]);
    show_on_battler(app, kEffectLater, target);
    BtlMessageReq(app, say::turns_exchanged, {}, 90);
}

void raise_own_drawn(End& it) {
    constexpr int kSteps[] = {30, 65, 85, 95, 100};
    const int luck = srnd(it.app) % 100;
    auto count = 1 + std::ranges::count_if(kSteps, [&](int step) { return luck >= step; });
    for (; count > 0; --count) {
        const int value = BtlRandomChgStatsGet(it.app, it.actor, Movable::up_this_turn);
        if (value == -1) return;
        it.raise(it.actor, value, kRank);
        it.app.turn_stat_up_flg[value] = true;
    }
}

void follow_up(End& it) {
    GameLib& app = it.app;
    const int skill = app.selectSkillIdx;
    if (IsSkillFlgSame(skill, SkillCode::raises_atk_of_front)) {
        for (int idx = 0; idx < BtlPlayerMaxGet(app); ++idx) {
            const bool front = app.btl_chr_hp_write[idx] > 0 && app.btl_chr_pos[idx] == 0;
            if (front)
                it.raise(idx, changing::atk,
                         skill_effect_value(skill, SkillCode::raises_atk_of_front));
        }
    }
    if (it.skill.effect1 == SkillCode::guards_user_afterwards) {
        BtlReflectAndMukouFlgReset(app, it.actor);
        app.btl_chr_flg3[it.actor] |= mark3::no_energy_once | mark3::blow_guard_once;
        BtlStatusCounterSet(app, it.actor, counter::guard, kForGood, kForGood);
    }
    if (it.skill.effect1 == SkillCode::raises_own_drawn) raise_own_drawn(it);
    if (it.skill.effect1 == SkillCode::hastens_companions_on_hunted &&
        app.BtlTagBreakHitogataQuickFlg) {
        for_each_friend(it, [&](int idx) {
            if (is_summoned(app, idx)) BtlQuickSet(app, idx);
        });
    }
    if (IsSkillFlgSame(skill, SkillCode::swaps_order)) swap_order(it);
}

/// Prepares a second skill, which is cast right after the current one.
void cast_after(GameLib& app, int skill, AreaNo area) {
    app.doubleMagicFlg = true;
    app.doubleMagicIdx = skill;
    app.doubleMagicTargetIdx = static_cast<std::int16_t>(area);
    app.area_check = static_cast<std::int8_t>(area);
}

void cast_at_next(GameLib& app, int skill, int target) {
    const int next = BtlChangeDeathTarget(app, target, Instead::random);
    if (is_battler(next)) cast_after(app, skill, app.btl_chr_area[next]);
}

/// After a skill with the effect `casts_body_skill_on_hunted` has hit a hunted enemy, casts a
/// random one of the skills 60 to 69 that the user has learned.
void cast_body_skill(End& it) {
    constexpr int kFirst = 60, kCount = 10, kOnSelf = 2;
    GameLib& app = it.app;
    if (!app.BtlRanBsklUseFlg) return;
    const int skill = GetRandomButuriSkillHatudouID(app, GetCharaID(app, it.actor), kFirst, kCount);
    if (skill == -1) return;
    app.btl_chr_skill[it.actor] = static_cast<std::int16_t>(skill);
    if (skill_row(skill).range == kOnSelf) {
        cast_after(app, skill, app.btl_chr_area[it.actor]);
    } else {
        cast_at_next(app, skill, app.Attack_Target);
    }
}

/// Deals additional hits. Their number grows with the length of the current hit chain.
void strike_by_chain(End& it) {
    constexpr int kAdditional = 491, kAdditionalCharge = 490, kChargeSkill = 347, kNextHit = 10;
    GameLib& app = it.app;
    const int hits = it.skill.param1 > 0 ? app.skl_combo_num / it.skill.param1 : 0;
    if (hits < 1) return;
    const int skill = std::exchange(app.selectSkillIdx, it.skill.param3);
    std::int64_t damage = BtlBaceDamageGet(app, it.actor, app.Attack_Target, true);
    if (damage >= 2) {
        damage = std::clamp<std::int64_t>(damage * skill_row(app.selectSkillIdx).power / 100, 1,
                                          kMostDamage);
    }
    for (int i = 0; i < hits; ++i) {
        app.btl_damage_point =
            BtlDamageReqCtrl_O(app, app.Attack_Target, {.amount = -damage, .wait = it.wait});
        if (app.btl_damage_point) BtlComboNumAdd(app, it.actor);
        it.wait += kNextHit;
    }
    const bool charge = it.skill.param3 == kChargeSkill;
    show_on_battler(app, charge ? kAdditionalCharge : kAdditional, app.Attack_Target);
    BtlMessageReq(app, say::hurt_once_more, {}, 90);
    app.selectSkillIdx = skill;
    it.shows = true;
}

/// Handles energy skills whose second effect can cast another skill. Returns whether the current
/// skill is one of these skills.
bool cast_linked_skill(End& it) {
    GameLib& app = it.app;
    const SkillRow& skill = it.skill;
    if (app.btl_com_dat != command::energy_skill) return false;
    if (skill.effect2 == SkillCode::may_cast_another ||
        skill.effect2 == SkillCode::may_cast_another_too) {
        const bool learned = IsSkillMaster(app, GetCharaID(app, it.actor), skill.param3);
        if (learned && it.by_luck(skill.param2 + it.worn(WornEffect::likelier_linked_skills))) {
            cast_at_next(app, skill.param3, app.Attack_Target);
        }
        return true;
    }
    if (skill.effect2 != SkillCode::may_cast_at_anybody) return false;
    const int enemies = std::max(1, app.btl_chr_max - app.btl_ply_max);
    if (it.by_luck(skill.param2)) {
        cast_at_next(app, skill.param3, app.btl_ply_max + srnd(app) % enemies);
    }
    return true;
}

void cast_more(End& it) {
    constexpr int kBlowSkill = 50;
    GameLib& app = it.app;
    if (it.worn(WornEffect::blow_casts_skill) && app.btl_com_dat == command::attack) {
        cast_at_next(app, kBlowSkill, app.Attack_Target);
        app.natk_skill_tuigeki_flg = true;
    }
    if (cast_linked_skill(it)) return;
    const SkillRow& skill = it.skill;
    switch (skill.effect1) {
        case SkillCode::casts_body_skill_on_hunted:
            return cast_body_skill(it);
        case SkillCode::strikes_by_chain:
            return strike_by_chain(it);
        case SkillCode::strips_some_raises:
            for (int i = 0; skill.param3 == 97 && i < app.BtlStatUpDeleteCount; ++i) {
                for_each_living_friend(it, [&](int idx) {
                    BtlDamageReqCtrl_O(app, idx,
                                       {.amount = BtlHpCalc(app.btl_chr_sp[idx], skill.param2),
                                        .kind = damage_kind::ep,
                                        .wait = it.wait});
                });
            }
            return;
        case SkillCode::calls_companions_on_hunted:
            if (std::exchange(app.PetShoukanChk, false)) cast_at_next(app, 999, app.btl_ply_max);
            return;
        case SkillCode::blow_follows:
            app.two_active_flg_renzoku = app.isNorAtkTuigeki = true;
            return;
        case SkillCode::hastens_companions:
            return for_each_friend(it, [&](int idx) {
                if (is_summoned(app, idx))
                    BtlSkillKasokuSet(app, idx, app.selectSkillIdx, SkillCode::hastens_companions);
            });
        case SkillCode::counters_afterwards:
            app.btl_chr_flg[it.actor] |= mark::counters;
            BtlStatusCounterSet(app, it.actor, counter::counters, skill.param1, skill.param1);
            return BtlMessageReq(app, say::counters_blows, {}, 90);
        default:
            return;
    }
}

/// Applies two equipment effects: after a break skill, a random ally acts sooner; an energy skill
/// that deals damage may be cast again.
void reward_wearer(End& it) {
    GameLib& app = it.app;
    const int skill = app.selectSkillIdx;
    if (IsBreakSkill(skill) && it.worn(WornEffect::sp_skill_hastens_friend)) {
        int friends[15], count = 0;
        for (int idx = 0; idx < app.btl_ply_max; ++idx) {
            if (idx != it.actor && app.btl_chr_hp_write[idx] > 0) friends[count++] = idx;
        }
        if (count) {
            const int idx = friends[srnd(app) % count];
            app.btl_act_que_time_cnt[idx] = 0;
            BtlMessageReq(app, say::acts_sooner(BtlChrNameGet(app, idx, false)), {}, 60);
            show_on_battler(app, kEffectSooner, idx, {.silent = app.kasokuEfeReqFlg});
            app.kasokuEfeReqFlg = true;
        }
    }
    if (it.by_luck(it.worn(WornEffect::repeats_energy_skills)) &&
        app.btl_com_dat == command::energy_skill && skill < kFirstBreakSkill &&
        IsDamageTypeSkill(skill)) {
        cast_after(app, skill, app.btl_chr_skill_tag[it.actor]);
    }
}

/// Clears the one-time bonuses that this action has used up.
void spend_bonuses(End& it) {
    GameLib& app = it.app;
    if (app.BtlSoubiOverHealDamUpUse) app.BtlSoubiOverHealDamUpValue[it.actor] = 0;
    if (!std::exchange(app.BtlNextDamUpFlg[it.actor], false)) return;
    app.BtlNextDamUpValue[it.actor] = 0;
    app.btl_chr_flg3[it.actor] &= ~mark3::next_damage_up;
}

}  // namespace

bool BtlPhaActEndSkillKoukaChk(GameLib& app, int wait) {
    if (app.isSkillActionMiss) return false;
    End it{app, acting_battler(app), skill_row(app.selectSkillIdx), wait};
    BtlStatChgEfeReqFlgReset(app);
    apply_codes(it);
    reward_critical(it);
    grow_attack(it);
    exhaust(it);
    follow_up(it);
    cast_more(it);
    reward_wearer(it);
    spend_bonuses(it);
    BtlStatChgEfeReqFlgReset(app);
    return it.shows;
}

}  // namespace seirinki
