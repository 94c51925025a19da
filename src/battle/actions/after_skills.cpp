#include "battle/actions/after_skills.h"

#include <algorithm>
#include <string>
#include <utility>

#include "battle/actions/ailments.h"
#include "battle/actions/companions.h"
#include "battle/actions/damage.h"
#include "battle/actions/damage_requests.h"
#include "battle/actions/isolation.h"
#include "battle/actions/living_battlers.h"
#include "battle/actions/random_skills.h"
#include "battle/actions/skill_action.h"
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

constexpr int kShortEffectFrames = 12;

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
    /// Returns the amount by which a skill raises a stat. If the actor wears the right equipment,
    /// one rank becomes two.
    int stat_increase(int amount) const {
        return amount == kStatStep && gear_bonus(GearEffect::buff_doubling) ? kMaxStatChange
                                                                            : amount;
    }
    /// Raises a stat. Only delays the next effect if the stat has changed.
    void raise_stat(int idx, int stat, int amount, int delay_frames = kStatChangeFrames,
                    int max_turns = 5) {
        BtlStatusChangeCtrl(app, idx,
                            {.stat = stat, .amount = amount, .wait = wait, .max_turns = max_turns});
        if (!app.attack_hit_flg) return;
        wait += delay_frames;
        must_wait = true;
    }
    /// Takes HP or EP from the actor, at least 1, as the cost of its own skill.
    void damage_actor(int amount, int kind, const char* text) {
        constexpr int kDamageDelayFrames = 15, kMessageFrames = 90;
        BtlDamageReqCtrl_O(
            app, actor,
            {.amount = -std::max(1, amount), .kind = kind, .wait = wait + kDamageDelayFrames});
        BtlMessageReq(app, text, {}, kMessageFrames);
        wait += kShortEffectFrames;
        must_wait = true;
    }
    bool is_living_neighbour(int idx) const {
        return app.btl_chr_hp_write[idx] > 0 && are_neighbours(app, actor, idx);
    }
};

/// Calls `visit` with each battler on the actor's side.
template <class Visit>
void for_each_ally(const AfterSkillContext& context, Visit visit) {
    const bool party = IsBtlChr(context.app, context.actor);
    const int end = party ? context.app.btl_ply_max : context.app.btl_chr_max;
    for (int idx = party ? 0 : context.app.btl_ply_max; idx < end; ++idx) visit(idx);
}
template <class Visit>
void for_each_living_ally(const AfterSkillContext& context, Visit visit) {
    for_each_ally(context, [&](int idx) {
        if (context.app.btl_chr_hp_write[idx] > 0) visit(idx);
    });
}

void heal_all_allies(AfterSkillContext& context) {
    for_each_living_ally(context, [&](int idx) {
        BtlDamageReqCtrl_O(context.app, idx,
                           {.amount = context.app.btl_chr_hp_max[idx], .wait = context.wait});
        context.wait += kShortEffectFrames;
    });
    context.must_wait = true;
}

void hasten_turn(AfterSkillContext& context, int idx) {
    BtlSkillKasokuSet(context.app, idx, context.app.selectSkillIdx, context.code);
}

/// Raises the actor's MND and, with some skills, its AGL. Some skills raise them by one or two
/// ranks at random.
void raise_own_mnd(AfterSkillContext& context) {
    constexpr int kWithAgl = 98, kRandomWithAgl = 99, kRandom = 100;
    const int variant = context.skill.param3;
    const bool is_random = variant == kRandom || variant == kRandomWithAgl;
    const bool raises_agl = variant == kWithAgl || variant == kRandomWithAgl;
    int amount = context.stat_increase(is_random ? kStatStep : context.value);
    if (is_random && context.roll_chance(50)) amount = kMaxStatChange;
    context.raise_stat(context.actor, stat_id::mnd, amount, kShortEffectFrames);
    if (raises_agl) context.raise_stat(context.actor, stat_id::agl, amount, kShortEffectFrames);
}

void raise_partner_atk(AfterSkillContext& context) {
    constexpr CharacterId kPartner = 2;
    const int idx = hen_tairetu_idx_get(context.app, kPartner);
    if (idx >= 0 && context.app.btl_chr_hp_write[idx] > 0) {
        context.raise_stat(idx, stat_id::atk, context.stat_increase(context.value));
    }
}

template <int stat>
void raise_own_stat(AfterSkillContext& context) {
    context.raise_stat(context.actor, stat, context.stat_increase(context.value),
                       kShortEffectFrames);
}

struct AfterSkillHandler {
    SkillCode code;
    void (*apply)(AfterSkillContext& context);
};

/// Effects that only apply after skills, and only if the user is still alive.
constexpr AfterSkillHandler kAfterSkillHandlers[] = {
    {SkillCode::hp_cost,
     [](AfterSkillContext& context) {
         context.damage_actor(
             BtlHpCalc(context.app.btl_chr_hp_max[context.actor], context.skill.param3),
             damage_kind::non_lethal, message::hurt_by_own_skill);
     }},
    {SkillCode::half_ep_cost,
     [](AfterSkillContext& context) {
         context.damage_actor(context.app.btl_chr_sp_max[context.actor] / 2, damage_kind::ep_loss,
                              message::half_ep_by_own_skill);
     }},
    {SkillCode::full_side_heal, heal_all_allies},
    {SkillCode::ally_haste,
     [](AfterSkillContext& context) {
         for_each_ally(context, [&](int idx) {
             if (idx != context.actor) hasten_turn(context, idx);
         });
     }},
    {SkillCode::side_def_and_mdef_buff,
     [](AfterSkillContext& context) {
         for_each_living_ally(context, [&](int idx) {
             context.raise_stat(idx, stat_id::def, context.value);
             context.raise_stat(idx, stat_id::mdef, context.value);
         });
     }},
    {SkillCode::neighbour_haste_after_skill,
     [](AfterSkillContext& context) {
         for_each_living_ally(context, [&](int idx) {
             if (context.is_living_neighbour(idx)) hasten_turn(context, idx);
         });
     }},
    {SkillCode::partner_atk_buff, raise_partner_atk},
    {SkillCode::self_agl_and_atk_buff,
     [](AfterSkillContext& context) {
         constexpr int kMaxAtkTurns = 8;
         context.raise_stat(context.actor, stat_id::agl, context.skill.param1);
         context.raise_stat(context.actor, stat_id::atk, context.skill.param1, kStatChangeFrames,
                            kMaxAtkTurns);
     }},
    {SkillCode::self_paralysis,
     [](AfterSkillContext& context) {
         BtlBadStatusSet(context.app, context.actor, ailment_id::paralysis, {.wait = context.wait});
     }},
    {SkillCode::self_agl_buff, raise_own_stat<stat_id::agl>},
    {SkillCode::self_random_agl_buff,
     [](AfterSkillContext& context) {
         const int amount =
             context.roll_chance(50) ? kMaxStatChange : context.stat_increase(context.value);
         context.raise_stat(context.actor, stat_id::agl, amount, kShortEffectFrames);
     }},
    {SkillCode::self_atk_buff, raise_own_stat<stat_id::atk>},
    {SkillCode::self_def_buff, raise_own_stat<stat_id::def>},
    {SkillCode::self_mdef_buff, raise_own_stat<stat_id::mdef>},
    {SkillCode::self_mnd_buff, raise_own_mnd},
};

void raise_neighbour_defences(AfterSkillContext& context) {
    constexpr int kDefOrMdef = 99;
    for_each_living_ally(context, [&](int idx) {
        if (!context.is_living_neighbour(idx) || is_summoned(context.app, idx)) return;
        if (context.skill.param3 == kDefOrMdef) {
            context.raise_stat(idx, context.roll_chance(50) ? stat_id::def : stat_id::mdef,
                               context.value);
            return;
        }
        context.raise_stat(idx, stat_id::def, context.value);
        context.raise_stat(idx, stat_id::mdef, context.value);
    });
}

void prepare_damage_bonus(AfterSkillContext& context) {
    constexpr int kForCompanions = 100;
    for_each_ally(context, [&](int idx) {
        const bool gets_bonus = context.skill.param3 == kForCompanions
                                    ? is_summoned(context.app, idx)
                                    : idx == context.actor;
        if (!gets_bonus) return;
        context.app.BtlNextDamUpValue[idx] = context.value;
        context.app.btl_chr_flg3[idx] |= battler_flag3::next_damage_up;
        BtlStatusCounterSet(context.app, idx, counter::next_damage_up, kThroughNextTurn,
                            kThroughNextTurn);
    });
}

constexpr AfterSkillHandler kAfterActionHandlers[] = {
    {SkillCode::buff_transfer,
     [](AfterSkillContext& context) {  // the skill has already copied the buffs to its target
         BtlStatUpDelete(context.app, context.actor);
     }},
    {SkillCode::repeated_use_bonus,
     [](AfterSkillContext& context) {
         context.app.btl_chr_flg2[context.actor] |= battler_flag2::stronger_if_repeated;
         BtlStatusCounterSet(context.app, context.actor, counter::stronger_if_repeated,
                             kThroughNextTurn, kThroughNextTurn);
     }},
    {SkillCode::self_two_random_stats_buff,
     [](AfterSkillContext& context) {
         for (int i = 0; i < 2; ++i) {
             const int stat = BtlRandomChgStatsGet(context.app, context.actor, StatDirection::up);
             if (stat == -1) return;
             context.raise_stat(context.actor, stat, context.stat_increase(context.skill.param1));
         }
     }},
    {SkillCode::neighbour_def_and_mdef_buff, raise_neighbour_defences},
    {SkillCode::next_damage_bonus_after_skill, prepare_damage_bonus},
};

template <std::size_t Count>
void apply_late_effect(const AfterSkillHandler (&handlers)[Count], AfterSkillContext& context) {
    const auto handler = std::ranges::find(handlers, context.code, &AfterSkillHandler::code);
    if (handler != std::end(handlers)) handler->apply(context);
}

/// Kills the actor if its skill costs its life, or if its countdown to death has ended. Some skills
/// give the actor several extra actions in exchange for its life; it then falls after the last of
/// them.
void defeat_actor_if_due(AfterSkillContext& context) {
    constexpr int kNoMessage = 99;
    GameLib& app = context.app;
    const bool used_last_action = app.renzokuKoudouDeathFlg && app.renzoku_koudou_cnt == 0;
    const bool is_sacrifice = context.code == SkillCode::self_sacrifice;
    if (!app.countDownDeathFlg && !used_last_action && !is_sacrifice) return;
    BtlDeathSet(app, context.actor, DefeatReason::defeated);
    if (app.renzokuKoudouDeathFlg) {
        BtlMessageReq2(app, message::fell_by_recoil, 90);
    } else if (is_sacrifice && context.skill.param3 != kNoMessage) {
        BtlMessageReq2(app, message::fell_by_own_skill, 90);
    }
    app.countDownDeathFlg = app.renzokuKoudouDeathFlg = false;
}

void apply_effect_codes(AfterSkillContext& context) {
    const int command = context.app.btl_com_dat;
    const bool is_skill = command == command::energy_skill || command == command::physical_skill;
    const std::pair<SkillCode, int> codes[] = {{context.skill.effect1, context.skill.param1},
                                               {context.skill.effect2, context.skill.param2}};
    for (const auto& [code, value] : codes) {
        context.code = code;
        context.value = value;
        const bool is_actor_gone = context.app.other_flg & action_flag::actor_is_gone;
        if (is_skill && !is_actor_gone) apply_late_effect(kAfterSkillHandlers, context);
        defeat_actor_if_due(context);
        apply_late_effect(kAfterActionHandlers, context);
    }
}

/// Applies equipment that only has an effect after a critical hit.
void apply_critical_bonuses(AfterSkillContext& context) {
    constexpr int kNoDelay = 0;
    if (!context.app.atk_critical_flg) return;
    if (const int percent = context.gear_bonus(GearEffect::party_haste_on_critical)) {
        for (int idx = 0; idx < BtlPlayerMaxGet(context.app); ++idx) {
            BtlKasokuSet(context.app, idx, percent);
        }
        context.must_wait = true;
    }
    if (const int amount = context.gear_bonus(GearEffect::random_buff_on_critical)) {
        const int stat = BtlRandomChgStatsGet(context.app, context.actor, StatDirection::up);
        if (stat != -1) context.raise_stat(context.actor, stat, amount, kNoDelay);
    }
}

/// Increases the ATK of a battler whose equipment makes it stronger with every action. The total
/// bonus is limited to 100 % of its ATK.
void raise_atk_each_action(AfterSkillContext& context) {
    constexpr int kMaxPercent = 100;
    GameLib& app = context.app;
    const int percent_per_action = context.gear_bonus(GearEffect::atk_growth_per_action);
    int& total_percent = app.AtkPerUpValue[context.actor];
    if (!percent_per_action || total_percent >= kMaxPercent) return;
    const int before = total_percent * app.btl_chr_atk[context.actor] / 100;
    total_percent = std::min(total_percent + percent_per_action, kMaxPercent);
    const int after = total_percent * app.btl_chr_atk[context.actor] / 100;
    // Only add the difference, because `btl_chr_atk2` also contains bonuses from other sources.
    app.btl_chr_atk2[context.actor] = static_cast<std::int16_t>(
        std::clamp(app.btl_chr_atk2[context.actor] + after - before, -32'000, 32'000));
}

/// Makes a battler lose its next two turns after it has used up its additional actions.
void exhaust_after_action_series(AfterSkillContext& context) {
    constexpr int kLimiterSkill = 130, kLostTurns = 2;
    GameLib& app = context.app;
    const int idx = app.atc_end_idx;  // the battler of the previous action in the series
    const bool has_actions_left = app.renzoku_koudou_cnt != 0;
    if (!is_battler(idx) || has_actions_left) return;
    if (!(app.btl_chr_flg2[idx] & battler_flag2::action_series)) return;
    app.btl_chr_flg2[idx] &= ~(battler_flag2::action_series | battler_flag2::two_actions);
    app.action_two_flg[idx] = false;
    app.active_taiki[idx] = kLostTurns;
    BtlMessageReq2(app, message::recoil_stops(GetSkillName(kLimiterSkill)), 90);
}

/// Swaps the slowest enemy and the target in the turn order.
void swap_with_slowest_enemy(AfterSkillContext& context) {
    GameLib& app = context.app;
    const int target = app.btl_tag_set_tbl[0];
    if (!is_battler(target) || BtlLivingCountGet(app, BattlerGroup::enemies) < 2) return;
    if (!context.roll_chance(context.skill.param2)) return;
    auto& turn_counters = app.btl_act_que_time_cnt;
    int slowest = app.btl_ply_max;
    for (int idx = slowest; idx < app.btl_chr_max; ++idx) {
        if (turn_counters[idx] >= turn_counters[slowest]) slowest = idx;
    }
    std::swap(turn_counters[slowest], turn_counters[target]);
    show_battler_effect(app, kEffectDelayed, target);
    BtlMessageReq(app, message::turns_exchanged, {}, 90);
}

/// Raises one to five random stats of the actor, but each only once per turn.
void raise_own_random_stats(AfterSkillContext& context) {
    const int count = rolled_stat_count(srnd(context.app) % 100, {30, 65, 85, 95});
    for (int i = 0; i < count; ++i) {
        const int stat =
            BtlRandomChgStatsGet(context.app, context.actor, StatDirection::up_this_turn);
        if (stat == -1) return;
        context.raise_stat(context.actor, stat, kStatStep);
        context.app.turn_stat_up_flg[stat] = true;
    }
}

void raise_front_row_atk(AfterSkillContext& context) {
    GameLib& app = context.app;
    const int amount = skill_effect_value(app.selectSkillIdx, SkillCode::front_row_atk_buff);
    for (int idx = 0; idx < BtlPlayerMaxGet(app); ++idx) {
        if (app.btl_chr_hp_write[idx] > 0 && app.btl_chr_pos[idx] == row::front)
            context.raise_stat(idx, stat_id::atk, amount);
    }
}

/// Applies the remaining effects that a skill has once per use, regardless of its targets.
void apply_once_per_use_effects(AfterSkillContext& context) {
    GameLib& app = context.app;
    const int skill = app.selectSkillIdx;
    if (IsSkillFlgSame(skill, SkillCode::front_row_atk_buff)) raise_front_row_atk(context);
    if (context.skill.effect1 == SkillCode::self_guard_after_skill) {
        BtlReflectAndMukouFlgReset(app, context.actor);
        app.btl_chr_flg3[context.actor] |=
            battler_flag3::energy_immune_once | battler_flag3::physical_guard_once;
        BtlStatusCounterSet(app, context.actor, counter::guard, kPermanent, kPermanent);
    }
    if (context.skill.effect1 == SkillCode::self_random_stats_buff) raise_own_random_stats(context);
    const bool has_hit_hunted_target = app.BtlTagBreakHitogataQuickFlg;
    if (context.skill.effect1 == SkillCode::companion_haste_on_hunt_mark && has_hit_hunted_target) {
        for_each_ally(context, [&](int idx) {
            if (is_summoned(app, idx)) BtlQuickSet(app, idx);
        });
    }
    if (IsSkillFlgSame(skill, SkillCode::turn_order_swap)) swap_with_slowest_enemy(context);
}

/// Casts another skill at a battler or, if that battler has fallen, at a random one on its side.
void queue_follow_up_at(GameLib& app, int skill, int target) {
    const int living_target = BtlChangeDeathTarget(app, target, TargetReplacement::random);
    if (is_battler(living_target))
        queue_follow_up_skill(app, skill, app.btl_chr_area[living_target]);
}

/// After a skill with the effect `physical_skill_on_hunt_mark` has hit a hunted enemy, casts a
/// random one of the skills 60 to 69 that the user has learned.
void queue_physical_skill(AfterSkillContext& context) {
    constexpr int kFirstSkill = 60, kSkillCount = 10;
    GameLib& app = context.app;
    if (!app.BtlRanBsklUseFlg) return;
    const int skill = GetRandomButuriSkillHatudouID(app, GetCharaID(app, context.actor),
                                                    kFirstSkill, kSkillCount);
    if (skill == -1) return;
    app.btl_chr_skill[context.actor] = static_cast<std::int16_t>(skill);
    if (skill_row(skill).range == range_code::self) {
        queue_follow_up_skill(app, skill, app.btl_chr_area[context.actor]);
    } else {
        queue_follow_up_at(app, skill, app.Attack_Target);
    }
}

/// Returns the damage of one additional hit with the selected skill.
std::int64_t chain_hit_damage(const AfterSkillContext& context) {
    GameLib& app = context.app;
    const std::int64_t damage =
        BtlBaceDamageGet(app, context.actor, app.Attack_Target, AttackKind::energy);
    if (damage < 2) return damage;  // the usual damage to metal bodies doesn't depend on the power
    return std::clamp<std::int64_t>(damage * skill_row(app.selectSkillIdx).power / 100, 1,
                                    kMaxDamage);
}

/// Deals additional hits with the damage of another skill. Their number grows with the length of
/// the current hit chain.
void deal_chain_hits(AfterSkillContext& context) {
    constexpr int kHitEffect = 491, kChargeHitEffect = 490, kChargeSkill = 347,
                  kHitIntervalFrames = 10;
    GameLib& app = context.app;
    const int chain_length_per_hit = context.skill.param1, hit_skill = context.skill.param3;
    const int hits = chain_length_per_hit > 0 ? app.skl_combo_num / chain_length_per_hit : 0;
    if (hits < 1) return;
    // The damage and the target's guards depend on the selected skill.
    const int previous_skill = std::exchange(app.selectSkillIdx, hit_skill);
    const std::int64_t damage = chain_hit_damage(context);
    for (int i = 0; i < hits; ++i) {
        app.btl_damage_point =
            BtlDamageReqCtrl_O(app, app.Attack_Target, {.amount = -damage, .wait = context.wait});
        if (app.btl_damage_point) BtlComboNumAdd(app, context.actor);
        context.wait += kHitIntervalFrames;
    }
    show_battler_effect(app, hit_skill == kChargeSkill ? kChargeHitEffect : kHitEffect,
                        app.Attack_Target);
    BtlMessageReq(app, message::hurt_once_more, {}, 90);
    app.selectSkillIdx = previous_skill;
    context.must_wait = true;
}

/// Rolls whether another skill is cast at the same target. The actor must have learned that skill.
void roll_linked_skill(AfterSkillContext& context) {
    GameLib& app = context.app;
    const int linked_skill = context.skill.param3;
    if (!IsSkillMaster(app, GetCharaID(app, context.actor), linked_skill)) return;
    const int chance = context.skill.param2 + context.gear_bonus(GearEffect::linked_skill_chance);
    if (context.roll_chance(chance)) queue_follow_up_at(app, linked_skill, app.Attack_Target);
}

/// Rolls whether another skill is cast at a random enemy.
void roll_linked_skill_on_random_enemy(AfterSkillContext& context) {
    GameLib& app = context.app;
    if (!context.roll_chance(context.skill.param2)) return;
    const int enemy_count = std::max(1, app.btl_chr_max - app.btl_ply_max);
    const int target = app.btl_ply_max + srnd(app) % enemy_count;
    queue_follow_up_at(app, context.skill.param3, target);
}

/// Handles energy skills whose second effect can cast another skill. Returns whether the current
/// skill is one of these skills.
bool handle_linked_skill(AfterSkillContext& context) {
    if (context.app.btl_com_dat != command::energy_skill) return false;
    switch (context.skill.effect2) {
        case SkillCode::linked_skill:
        case SkillCode::linked_skill_2:
            roll_linked_skill(context);
            return true;
        case SkillCode::linked_skill_on_random_enemy:
            roll_linked_skill_on_random_enemy(context);
            return true;
        default:
            return false;
    }
}

/// With some skills, gives the actor's side EP for each raised stat that was removed from a target.
void give_ep_for_removed_buffs(AfterSkillContext& context) {
    constexpr int kGivesEp = 97;
    GameLib& app = context.app;
    if (context.skill.param3 != kGivesEp) return;
    for (int i = 0; i < app.BtlStatUpDeleteCount; ++i) {
        for_each_living_ally(context, [&](int idx) {
            BtlDamageReqCtrl_O(app, idx,
                               {.amount = BtlHpCalc(app.btl_chr_sp[idx], context.skill.param2),
                                .kind = damage_kind::ep,
                                .wait = context.wait});
        });
    }
}

void trigger_follow_ups(AfterSkillContext& context) {
    constexpr int kAttackFollowUpSkill = 50;
    GameLib& app = context.app;
    if (context.gear_bonus(GearEffect::follow_up_skill_on_attack) &&
        app.btl_com_dat == command::attack) {
        queue_follow_up_at(app, kAttackFollowUpSkill, app.Attack_Target);
        app.natk_skill_tuigeki_flg = true;
    }
    if (handle_linked_skill(context)) return;
    const SkillRow& skill = context.skill;
    switch (skill.effect1) {
        case SkillCode::physical_skill_on_hunt_mark:
            return queue_physical_skill(context);
        case SkillCode::chain_attack:
            return deal_chain_hits(context);
        case SkillCode::partial_buff_removal:
            return give_ep_for_removed_buffs(context);
        case SkillCode::companion_summon_on_hunt_mark:
            // The companions join the actor's side, although the skill is aimed at an enemy.
            if (std::exchange(app.PetShoukanChk, false)) {
                const int first_enemy = app.btl_ply_max;
                queue_follow_up_at(app, kFourCompanionsSkill, first_enemy);
            }
            return;
        case SkillCode::follow_up_attack:  // the actor immediately makes a normal attack
            app.two_active_flg_renzoku = app.isNorAtkTuigeki = true;
            return;
        case SkillCode::companion_haste:
            return for_each_ally(context, [&](int idx) {
                if (is_summoned(app, idx))
                    BtlSkillKasokuSet(app, idx, app.selectSkillIdx, SkillCode::companion_haste);
            });
        case SkillCode::counter_stance_after_skill:
            app.btl_chr_flg[context.actor] |= battler_flag::counterattacks;
            BtlStatusCounterSet(app, context.actor, counter::counterattacks, skill.param1,
                                skill.param1);
            return BtlMessageReq(app, message::counters_blows, {}, 90);
        default:
            return;
    }
}

/// Gives a random ally of the actor the next turn.
void hasten_random_ally(AfterSkillContext& context) {
    GameLib& app = context.app;
    int allies[kPartyBattlers], count = 0;
    for (int idx = 0; idx < app.btl_ply_max; ++idx) {
        if (idx != context.actor && app.btl_chr_hp_write[idx] > 0) allies[count++] = idx;
    }
    if (count == 0) return;
    const int idx = allies[srnd(app) % count];
    app.btl_act_que_time_cnt[idx] = 0;
    BtlMessageReq(app, message::acts_sooner(BtlChrNameGet(app, idx)), {}, 60);
    show_haste_effect(app, idx);
}

/// Applies two equipment effects: after a break skill, a random ally acts sooner; an energy skill
/// that deals damage may be cast again.
void apply_last_gear_effects(AfterSkillContext& context) {
    GameLib& app = context.app;
    const int skill = app.selectSkillIdx;
    if (IsBreakSkill(skill) && context.gear_bonus(GearEffect::immediate_ally_turn_on_break_skill))
        hasten_random_ally(context);
    const bool can_be_repeated = app.btl_com_dat == command::energy_skill &&
                                 skill < kFirstBreakSkill && IsDamageTypeSkill(skill);
    const bool should_repeat =
        context.roll_chance(context.gear_bonus(GearEffect::energy_skill_repeat_chance));
    if (should_repeat && can_be_repeated)
        queue_follow_up_skill(app, skill, app.btl_chr_skill_tag[context.actor]);
}

/// Clears the one-time bonuses that this action has used up.
void clear_used_bonuses(AfterSkillContext& context) {
    GameLib& app = context.app;
    if (app.BtlSoubiOverHealDamUpUse) app.BtlSoubiOverHealDamUpValue[context.actor] = 0;
    if (!std::exchange(app.BtlNextDamUpFlg[context.actor], false)) return;
    app.BtlNextDamUpValue[context.actor] = 0;
    app.btl_chr_flg3[context.actor] &= ~battler_flag3::next_damage_up;
}

}  // namespace

bool BtlPhaActEndSkillKoukaChk(GameLib& app, int wait) {
    if (app.isSkillActionMiss) return false;
    AfterSkillContext context{app, acting_battler(app), skill_row(app.selectSkillIdx), wait};
    BtlStatChgEfeReqFlgReset(app);  // the skill may already have shown the effect of raised stats
    apply_effect_codes(context);
    apply_critical_bonuses(context);
    raise_atk_each_action(context);
    exhaust_after_action_series(context);
    apply_once_per_use_effects(context);
    trigger_follow_ups(context);
    apply_last_gear_effects(context);
    clear_used_bonuses(context);
    BtlStatChgEfeReqFlgReset(app);
    return context.must_wait;
}

}  // namespace seirinki
