#include "battle/actions/after_skills.h"

#include <algorithm>
#include <string>
#include <utility>

#include "battle/actions/ailments.h"
#include "battle/actions/damage.h"
#include "battle/actions/damage_requests.h"
#include "battle/actions/isolation.h"
#include "battle/actions/living_battlers.h"
#include "battle/actions/random_skills.h"
#include "battle/actions/skill_properties.h"
#include "battle/actions/stat_changes.h"
#include "battle/actions/status_counters.h"
#include "battle/actions/status_reset.h"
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
#include "messages/battle.h"
#include "party/equipped_gear.h"
#include "party/roster.h"
#include "party/skills.h"
#include "state/battler_flags.h"
#include "state/game_lib.h"

namespace seirinki {
namespace {

constexpr int kStatRaiseFrames = 14, kShortEffectFrames = 12;

/// Data that all effects at the end of an action use: the battler that acted, the delay of the next
/// effect, and whether the battle has to wait for any effect.
struct AfterSkillContext {
    GameLib& app;
    int actor;
    SkillRow skill;
    int wait;
    SkillCode code = SkillCode::none;
    int value = 0;
    bool must_wait = false;

    int gear_bonus(GearEffect effect) const { return soubi_kouka_chk(app, actor, effect); }
    bool roll_chance(int chance) const { return srnd(app) % 100 < chance; }
    int raise_amount(int amount) const {
        return amount == kStatStep && gear_bonus(GearEffect::raises_more) ? kMaxStatChange : amount;
    }
    /// Raises a stat. Returns whether the stat has changed; only then is the next effect delayed.
    bool raise_stat(int idx, int stat, int amount, int delay_frames = kStatRaiseFrames,
                    int max_turns = 5) {
        BtlStatusChangeCtrl(app, idx,
                            {.stat = stat, .amount = amount, .wait = wait, .max_turns = max_turns});
        if (!app.attack_hit_flg) return false;
        wait += delay_frames;
        return must_wait = true;
    }
    void damage_actor(int amount, int kind, const char* text) {
        BtlDamageReqCtrl_O(app, actor,
                           {.amount = -std::max(1, amount), .kind = kind, .wait = wait + 15});
        BtlMessageReq(app, text, {}, 90);
        wait += kShortEffectFrames;
        must_wait = true;
    }
    bool is_living_neighbour(int idx) const {
        return idx != actor && app.btl_chr_hp_write[idx] > 0 &&
               IsBtlAreaRinsetu(app.btl_chr_area[actor], app.btl_chr_area[idx]);
    }
};

/// Calls `visit` with each battler on the actor's side.
template <class Visit>
void for_each_ally(const AfterSkillContext& it, Visit visit) {
    const bool party = IsBtlChr(it.app, it.actor);
    const int end = party ? it.app.btl_ply_max : it.app.btl_chr_max;
    for (int idx = party ? 0 : it.app.btl_ply_max; idx < end; ++idx) visit(idx);
}
template <class Visit>
void for_each_living_ally(const AfterSkillContext& it, Visit visit) {
    for_each_ally(it, [&](int idx) {
        if (it.app.btl_chr_hp_write[idx] > 0) visit(idx);
    });
}

void heal_all_allies(AfterSkillContext& it) {
    for_each_living_ally(it, [&](int idx) {
        BtlDamageReqCtrl_O(it.app, idx, {.amount = it.app.btl_chr_hp_max[idx], .wait = it.wait});
        it.wait += kShortEffectFrames;
    });
    it.must_wait = true;
}

void hasten_turn(AfterSkillContext& it, int idx) {
    BtlSkillKasokuSet(it.app, idx, it.app.selectSkillIdx, it.code);
}

void raise_own_mnd(AfterSkillContext& it) {
    const bool is_random = it.skill.param3 == 100 || it.skill.param3 == 99;
    const bool two_steps = is_random && it.roll_chance(50);
    const int amount =
        two_steps ? kMaxStatChange : it.raise_amount(is_random ? kStatStep : it.value);
    it.raise_stat(it.actor, stat::mnd, amount, kShortEffectFrames);
    if (it.skill.param3 == 99 || it.skill.param3 == 98) {
        it.raise_stat(it.actor, stat::agl, amount, kShortEffectFrames);
    }
}

void raise_partner(AfterSkillContext& it) {
    constexpr int kPartner = 2;
    const int idx = hen_tairetu_idx_get(it.app, kPartner);
    if (idx >= 0 && it.app.btl_chr_hp_write[idx] > 0) {
        it.raise_stat(idx, stat::atk, it.raise_amount(it.value));
    }
}

struct AfterSkillHandler {
    SkillCode code;
    void (*apply)(AfterSkillContext& it);
};

/// Effects that only apply after skills, and only if the user is still alive.
constexpr AfterSkillHandler kAfterSkillHandlers[] = {
    {SkillCode::costs_hp,
     [](AfterSkillContext& it) {
         it.damage_actor(BtlHpCalc(it.app.btl_chr_hp_max[it.actor], it.skill.param3),
                         damage_kind::non_lethal, message::hurt_by_own_skill);
     }},
    {SkillCode::costs_half_ep,
     [](AfterSkillContext& it) {
         it.damage_actor(it.app.btl_chr_sp_max[it.actor] / 2, damage_kind::skill_ep,
                         message::half_ep_by_own_skill);
     }},
    {SkillCode::heals_side, heal_all_allies},
    {SkillCode::hastens_friends,
     [](AfterSkillContext& it) {
         for_each_ally(it, [&](int idx) {
             if (idx != it.actor) hasten_turn(it, idx);
         });
     }},
    {SkillCode::raises_defences_of_side,
     [](AfterSkillContext& it) {
         for_each_living_ally(it, [&](int idx) {
             it.raise_stat(idx, stat::def, it.value);
             it.raise_stat(idx, stat::mdef, it.value);
         });
     }},
    {SkillCode::hastens_neighbours_afterwards,
     [](AfterSkillContext& it) {
         for_each_living_ally(it, [&](int idx) {
             if (it.is_living_neighbour(idx)) hasten_turn(it, idx);
         });
     }},
    {SkillCode::raises_partner, raise_partner},
    {SkillCode::raises_own_agl_and_atk,
     [](AfterSkillContext& it) {
         it.raise_stat(it.actor, stat::agl, it.skill.param1);
         it.raise_stat(it.actor, stat::atk, it.skill.param1, kStatRaiseFrames, 8);
     }},
    {SkillCode::paralyses_user,
     [](AfterSkillContext& it) {
         BtlBadStatusSet(it.app, it.actor, ailment_id::paralysis, {.wait = it.wait});
     }},
    {SkillCode::raises_own_agl,
     [](AfterSkillContext& it) {
         it.raise_stat(it.actor, stat::agl, it.raise_amount(it.value), kShortEffectFrames);
     }},
    {SkillCode::raises_own_agl_by_luck,
     [](AfterSkillContext& it) {
         const int amount = it.roll_chance(50) ? kMaxStatChange : it.raise_amount(it.value);
         it.raise_stat(it.actor, stat::agl, amount, kShortEffectFrames);
     }},
    {SkillCode::raises_own_atk,
     [](AfterSkillContext& it) {
         it.raise_stat(it.actor, stat::atk, it.raise_amount(it.value), kShortEffectFrames);
     }},
    {SkillCode::raises_own_def,
     [](AfterSkillContext& it) {
         it.raise_stat(it.actor, stat::def, it.raise_amount(it.value), kShortEffectFrames);
     }},
    {SkillCode::raises_own_mdef,
     [](AfterSkillContext& it) {
         it.raise_stat(it.actor, stat::mdef, it.raise_amount(it.value), kShortEffectFrames);
     }},
    {SkillCode::raises_own_mnd, raise_own_mnd},
};

void raise_neighbour_defences(AfterSkillContext& it) {
    for_each_living_ally(it, [&](int idx) {
        if (!it.is_living_neighbour(idx) || is_summoned(it.app, idx)) return;
        if (it.skill.param3 == 99) {
            it.raise_stat(idx, it.roll_chance(50) ? stat::def : stat::mdef, it.value);
            return;
        }
        it.raise_stat(idx, stat::def, it.value);
        it.raise_stat(idx, stat::mdef, it.value);
    });
}

void prepare_damage_bonus(AfterSkillContext& it) {
    constexpr int kCompanions = 100;
    for_each_ally(it, [&](int idx) {
        const bool gets_bonus =
            it.skill.param3 == kCompanions ? is_summoned(it.app, idx) : idx == it.actor;
        if (!gets_bonus) return;
        it.app.BtlNextDamUpValue[idx] = it.value;
        it.app.btl_chr_flg3[idx] |= battler_flag3::next_damage_up;
        BtlStatusCounterSet(it.app, idx, counter::next_damage_up, 2, 2);
    });
}

constexpr AfterSkillHandler kAfterActionHandlers[] = {
    {SkillCode::gives_raises_away,
     [](AfterSkillContext& it) { BtlStatUpDelete(it.app, it.actor); }},
    {SkillCode::harder_if_repeated,
     [](AfterSkillContext& it) {
         it.app.btl_chr_flg2[it.actor] |= battler_flag2::stronger_if_repeated;
         BtlStatusCounterSet(it.app, it.actor, counter::harder_if_repeated, 2, 2);
     }},
    {SkillCode::raises_own_two,
     [](AfterSkillContext& it) {
         for (int i = 0; i < 2; ++i) {
             const int stat = BtlRandomChgStatsGet(it.app, it.actor, StatDirection::up);
             if (stat == -1) return;
             it.raise_stat(it.actor, stat, it.raise_amount(it.skill.param1));
         }
     }},
    {SkillCode::raises_neighbours, raise_neighbour_defences},
    {SkillCode::next_damage_afterwards, prepare_damage_bonus},
};

template <std::size_t Count>
void apply_late_effect(const AfterSkillHandler (&handlers)[Count], AfterSkillContext& it) {
    const auto handler = std::ranges::find(handlers, it.code, &AfterSkillHandler::code);
    if (handler != std::end(handlers)) handler->apply(it);
}

/// Kills the actor if its skill costs its life, or if its countdown to death has ended. Some skills
/// give the actor several extra actions in exchange for its life; it then falls after the last of
/// them.
void defeat_actor_if_due(AfterSkillContext& it) {
    constexpr int kSilent = 99;
    GameLib& app = it.app;
    const bool used_last_action = app.renzokuKoudouDeathFlg && app.renzoku_koudou_cnt == 0;
    const bool is_sacrifice = it.code == SkillCode::costs_life;
    if (!app.countDownDeathFlg && !used_last_action && !is_sacrifice) return;
    BtlDeathSet(app, it.actor, DefeatReason::defeated);
    if (app.renzokuKoudouDeathFlg) {
        BtlMessageReq2(app, message::fell_by_recoil, 90);
    } else if (is_sacrifice && it.skill.param3 != kSilent) {
        BtlMessageReq2(app, message::fell_by_own_skill, 90);
    }
    app.countDownDeathFlg = app.renzokuKoudouDeathFlg = false;
}

void apply_effect_codes(AfterSkillContext& it) {
    const int command = it.app.btl_com_dat;
    const bool is_skill = command == command::energy_skill || command == command::physical_skill;
    const std::pair<SkillCode, int> codes[] = {{it.skill.effect1, it.skill.param1},
                                               {it.skill.effect2, it.skill.param2}};
    for (const auto& [code, value] : codes) {
        it.code = code;
        it.value = value;
        if (is_skill && !(it.app.other_flg & action_flag::no_wait_change))
            apply_late_effect(kAfterSkillHandlers, it);
        defeat_actor_if_due(it);
        apply_late_effect(kAfterActionHandlers, it);
    }
}

void apply_critical_bonuses(AfterSkillContext& it) {
    if (!it.app.atk_critical_flg) return;
    if (const int percent = it.gear_bonus(GearEffect::critical_hastens_all)) {
        for (int idx = 0; idx < BtlPlayerMaxGet(it.app); ++idx) {
            BtlKasokuSet(it.app, idx, percent);
        }
        it.must_wait = true;
    }
    if (const int amount = it.gear_bonus(GearEffect::critical_raises_wearer)) {
        const int stat = BtlRandomChgStatsGet(it.app, it.actor, StatDirection::up);
        if (stat != -1) it.raise_stat(it.actor, stat, amount, 0);
    }
}

/// Increases the ATK of a battler whose equipment makes it stronger with every action. The total
/// bonus is limited to 100 % of its ATK.
void raise_atk_by_action(AfterSkillContext& it) {
    constexpr int kMaxPercent = 100;
    GameLib& app = it.app;
    const int step = it.gear_bonus(GearEffect::atk_grows_by_action);
    int& total_percent = app.AtkPerUpValue[it.actor];
    if (!step || total_percent >= kMaxPercent) return;
    const int before = total_percent * app.btl_chr_atk[it.actor] / 100;
    total_percent = std::min(total_percent + step, kMaxPercent);
    const int after = total_percent * app.btl_chr_atk[it.actor] / 100;
    app.btl_chr_atk2[it.actor] = static_cast<std::int16_t>(
        std::clamp(app.btl_chr_atk2[it.actor] + after - before, -32'000, 32'000));
}

/// Makes a battler lose its next two turns after it has used up its additional actions.
void exhaust_actor(AfterSkillContext& it) {
    constexpr int kLimiterSkill = 130;
    GameLib& app = it.app;
    const int idx = app.atc_end_idx;
    if (!is_battler(idx) || app.renzoku_koudou_cnt != 0) return;
    if (!(app.btl_chr_flg2[idx] & battler_flag2::action_series)) return;
    app.btl_chr_flg2[idx] &= ~(battler_flag2::action_series | battler_flag2::two_actions);
    app.action_two_flg[idx] = false;
    app.active_taiki[idx] = 2;
    BtlMessageReq2(app, message::recoil_stops(GetSkillName(kLimiterSkill)), 90);
}

/// Swaps the slowest enemy and the target in the turn order.
void swap_turns(AfterSkillContext& it) {
    GameLib& app = it.app;
    const int target = app.btl_tag_set_tbl[0];
    if (!is_battler(target) || BtlLivingCountGet(app, BattlerGroup::enemies) < 2) return;
    if (!it.roll_chance(it.skill.param2)) return;
    auto& turn_counters = app.btl_act_que_time_cnt;
    int slowest = app.btl_ply_max;
    for (int idx = slowest; idx < app.btl_chr_max; ++idx) {
        if (turn_counters[idx] >= turn_counters[slowest]) slowest = idx;
    }
    std::swap(turn_counters[slowest], turn_counters[target]);
    show_battler_effect(app, kEffectDelayed, target);
    BtlMessageReq(app, message::turns_exchanged, {}, 90);
}

void raise_own_random_stats(AfterSkillContext& it) {
    constexpr int kThresholds[] = {30, 65, 85, 95, 100};
    const int roll = srnd(it.app) % 100;
    auto count =
        1 + std::ranges::count_if(kThresholds, [&](int threshold) { return roll >= threshold; });
    for (; count > 0; --count) {
        const int stat = BtlRandomChgStatsGet(it.app, it.actor, StatDirection::up_this_turn);
        if (stat == -1) return;
        it.raise_stat(it.actor, stat, kStatStep);
        it.app.turn_stat_up_flg[stat] = true;
    }
}

void apply_follow_up_effects(AfterSkillContext& it) {
    GameLib& app = it.app;
    const int skill = app.selectSkillIdx;
    if (IsSkillFlgSame(skill, SkillCode::raises_atk_of_front)) {
        for (int idx = 0; idx < BtlPlayerMaxGet(app); ++idx) {
            const bool is_in_front = app.btl_chr_hp_write[idx] > 0 && app.btl_chr_pos[idx] == 0;
            if (is_in_front)
                it.raise_stat(idx, stat::atk,
                              skill_effect_value(skill, SkillCode::raises_atk_of_front));
        }
    }
    if (it.skill.effect1 == SkillCode::guards_user_afterwards) {
        BtlReflectAndMukouFlgReset(app, it.actor);
        app.btl_chr_flg3[it.actor] |=
            battler_flag3::energy_immune_once | battler_flag3::physical_guard_once;
        BtlStatusCounterSet(app, it.actor, counter::guard, kPermanent, kPermanent);
    }
    if (it.skill.effect1 == SkillCode::raises_own_drawn) raise_own_random_stats(it);
    if (it.skill.effect1 == SkillCode::hastens_companions_on_hunted &&
        app.BtlTagBreakHitogataQuickFlg) {
        for_each_ally(it, [&](int idx) {
            if (is_summoned(app, idx)) BtlQuickSet(app, idx);
        });
    }
    if (IsSkillFlgSame(skill, SkillCode::swaps_order)) swap_turns(it);
}

/// Prepares a second skill, which is cast right after the current one.
void queue_follow_up_skill(GameLib& app, int skill, BattleArea area) {
    app.doubleMagicFlg = true;
    app.doubleMagicIdx = skill;
    app.doubleMagicTargetIdx = static_cast<std::int16_t>(area);
    app.area_check = static_cast<std::int8_t>(area);
}

void queue_follow_up_at(GameLib& app, int skill, int target) {
    const int living_target = BtlChangeDeathTarget(app, target, TargetReplacement::random);
    if (is_battler(living_target))
        queue_follow_up_skill(app, skill, app.btl_chr_area[living_target]);
}

/// After a skill with the effect `casts_body_skill_on_hunted` has hit a hunted enemy, casts a
/// random one of the skills 60 to 69 that the user has learned.
void queue_body_skill(AfterSkillContext& it) {
    constexpr int kFirst = 60, kCount = 10, kOnSelf = 2;
    GameLib& app = it.app;
    if (!app.BtlRanBsklUseFlg) return;
    const int skill = GetRandomButuriSkillHatudouID(app, GetCharaID(app, it.actor), kFirst, kCount);
    if (skill == -1) return;
    app.btl_chr_skill[it.actor] = static_cast<std::int16_t>(skill);
    if (skill_row(skill).range == kOnSelf) {
        queue_follow_up_skill(app, skill, app.btl_chr_area[it.actor]);
    } else {
        queue_follow_up_at(app, skill, app.Attack_Target);
    }
}

/// Deals additional hits. Their number grows with the length of the current hit chain.
void deal_chain_hits(AfterSkillContext& it) {
    constexpr int kHitEffect = 491, kChargeHitEffect = 490, kChargeSkill = 347,
                  kHitIntervalFrames = 10;
    GameLib& app = it.app;
    const int hits = it.skill.param1 > 0 ? app.skl_combo_num / it.skill.param1 : 0;
    if (hits < 1) return;
    const int skill = std::exchange(app.selectSkillIdx, it.skill.param3);
    std::int64_t damage = BtlBaceDamageGet(app, it.actor, app.Attack_Target, true);
    if (damage >= 2) {
        damage = std::clamp<std::int64_t>(damage * skill_row(app.selectSkillIdx).power / 100, 1,
                                          kMaxDamage);
    }
    for (int i = 0; i < hits; ++i) {
        app.btl_damage_point =
            BtlDamageReqCtrl_O(app, app.Attack_Target, {.amount = -damage, .wait = it.wait});
        if (app.btl_damage_point) BtlComboNumAdd(app, it.actor);
        it.wait += kHitIntervalFrames;
    }
    const bool is_charge = it.skill.param3 == kChargeSkill;
    show_battler_effect(app, is_charge ? kChargeHitEffect : kHitEffect, app.Attack_Target);
    BtlMessageReq(app, message::hurt_once_more, {}, 90);
    app.selectSkillIdx = skill;
    it.must_wait = true;
}

/// Handles energy skills whose second effect can cast another skill. Returns whether the current
/// skill is one of these skills.
bool queue_linked_skill(AfterSkillContext& it) {
    GameLib& app = it.app;
    const SkillRow& skill = it.skill;
    if (app.btl_com_dat != command::energy_skill) return false;
    if (skill.effect2 == SkillCode::may_cast_another ||
        skill.effect2 == SkillCode::may_cast_another_too) {
        const bool learned = IsSkillMaster(app, GetCharaID(app, it.actor), skill.param3);
        if (learned &&
            it.roll_chance(skill.param2 + it.gear_bonus(GearEffect::likelier_linked_skills))) {
            queue_follow_up_at(app, skill.param3, app.Attack_Target);
        }
        return true;
    }
    if (skill.effect2 != SkillCode::may_cast_at_anybody) return false;
    const int enemies = std::max(1, app.btl_chr_max - app.btl_ply_max);
    if (it.roll_chance(skill.param2)) {
        queue_follow_up_at(app, skill.param3, app.btl_ply_max + srnd(app) % enemies);
    }
    return true;
}

void trigger_follow_ups(AfterSkillContext& it) {
    constexpr int kAttackFollowUpSkill = 50;
    GameLib& app = it.app;
    if (it.gear_bonus(GearEffect::blow_casts_skill) && app.btl_com_dat == command::attack) {
        queue_follow_up_at(app, kAttackFollowUpSkill, app.Attack_Target);
        app.natk_skill_tuigeki_flg = true;
    }
    if (queue_linked_skill(it)) return;
    const SkillRow& skill = it.skill;
    switch (skill.effect1) {
        case SkillCode::casts_body_skill_on_hunted:
            return queue_body_skill(it);
        case SkillCode::strikes_by_chain:
            return deal_chain_hits(it);
        case SkillCode::strips_some_raises:
            for (int i = 0; skill.param3 == 97 && i < app.BtlStatUpDeleteCount; ++i) {
                for_each_living_ally(it, [&](int idx) {
                    BtlDamageReqCtrl_O(app, idx,
                                       {.amount = BtlHpCalc(app.btl_chr_sp[idx], skill.param2),
                                        .kind = damage_kind::ep,
                                        .wait = it.wait});
                });
            }
            return;
        case SkillCode::calls_companions_on_hunted:
            if (std::exchange(app.PetShoukanChk, false))
                queue_follow_up_at(app, 999, app.btl_ply_max);
            return;
        case SkillCode::blow_follows:
            app.two_active_flg_renzoku = app.isNorAtkTuigeki = true;
            return;
        case SkillCode::hastens_companions:
            return for_each_ally(it, [&](int idx) {
                if (is_summoned(app, idx))
                    BtlSkillKasokuSet(app, idx, app.selectSkillIdx, SkillCode::hastens_companions);
            });
        case SkillCode::counters_afterwards:
            app.btl_chr_flg[it.actor] |= battler_flag::counterattacks;
            BtlStatusCounterSet(app, it.actor, counter::counters, skill.param1, skill.param1);
            return BtlMessageReq(app, message::counters_blows, {}, 90);
        default:
            return;
    }
}

/// Applies two equipment effects: after a break skill, a random ally acts sooner; an energy skill
/// that deals damage may be cast again.
void apply_last_gear_effects(AfterSkillContext& it) {
    GameLib& app = it.app;
    const int skill = app.selectSkillIdx;
    if (IsBreakSkill(skill) && it.gear_bonus(GearEffect::sp_skill_hastens_friend)) {
        int allies[15], count = 0;
        for (int idx = 0; idx < app.btl_ply_max; ++idx) {
            if (idx != it.actor && app.btl_chr_hp_write[idx] > 0) allies[count++] = idx;
        }
        if (count) {
            const int idx = allies[srnd(app) % count];
            app.btl_act_que_time_cnt[idx] = 0;
            BtlMessageReq(app, message::acts_sooner(BtlChrNameGet(app, idx, false)), {}, 60);
            show_battler_effect(app, kEffectHastened, idx, {.silent = app.kasokuEfeReqFlg});
            app.kasokuEfeReqFlg = true;
        }
    }
    if (it.roll_chance(it.gear_bonus(GearEffect::repeats_energy_skills)) &&
        app.btl_com_dat == command::energy_skill && skill < kFirstBreakSkill &&
        IsDamageTypeSkill(skill)) {
        queue_follow_up_skill(app, skill, app.btl_chr_skill_tag[it.actor]);
    }
}

/// Clears the one-time bonuses that this action has used up.
void clear_used_bonuses(AfterSkillContext& it) {
    GameLib& app = it.app;
    if (app.BtlSoubiOverHealDamUpUse) app.BtlSoubiOverHealDamUpValue[it.actor] = 0;
    if (!std::exchange(app.BtlNextDamUpFlg[it.actor], false)) return;
    app.BtlNextDamUpValue[it.actor] = 0;
    app.btl_chr_flg3[it.actor] &= ~battler_flag3::next_damage_up;
}

}  // namespace

bool BtlPhaActEndSkillKoukaChk(GameLib& app, int wait) {
    if (app.isSkillActionMiss) return false;
    AfterSkillContext it{app, acting_battler(app), skill_row(app.selectSkillIdx), wait};
    BtlStatChgEfeReqFlgReset(app);
    apply_effect_codes(it);
    apply_critical_bonuses(it);
    raise_atk_by_action(it);
    exhaust_actor(it);
    apply_follow_up_effects(it);
    trigger_follow_ups(it);
    apply_last_gear_effects(it);
    clear_used_bonuses(it);
    BtlStatChgEfeReqFlgReset(app);
    return it.must_wait;
}

}  // namespace seirinki
