// Attack skill effects that make targets flinch, kill them, swap HP, move battlers and cast another
// skill.

#include <algorithm>
#include <string>
#include <utility>

#include "battle/action.h"
#include "battle/actions/attack_effects.h"
#include "battle/actions/attack_elements.h"
#include "battle/actions/damage_requests.h"
#include "battle/actions/isolation.h"
#include "battle/actions/living_battlers.h"
#include "battle/actions/poses.h"
#include "battle/actions/random_skills.h"
#include "battle/actions/revival.h"
#include "battle/actions/skill_effect_handlers.h"
#include "battle/actions/skill_properties.h"
#include "battle/actions/skill_use.h"
#include "battle/actions/stat_changes.h"
#include "battle/actions/status_reset.h"
#include "battle/actions/turn_speed.h"
#include "battle/flow/battlers.h"
#include "battle/flow/enemies.h"
#include "battle/flow/enemy_actions.h"
#include "battle/flow/enemy_areas.h"
#include "battle/flow/enemy_rewards.h"
#include "battle/flow/messages.h"
#include "battle/flow/targets.h"
#include "battle/formations.h"
#include "battle/positions.h"
#include "common/random.h"
#include "data/tables/elements.h"
#include "messages/battle.h"
#include "party/equipped_gear.h"
#include "party/roster.h"
#include "state/battler_flags.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

int enemy_index(const SkillEffect& it) { return it.target - it.app.btl_ply_max; }
int& displayed_hp(const SkillEffect& it) { return it.app.btl_chr_hp_write[it.target]; }
int& displayed_ep(const SkillEffect& it) { return it.app.btl_chr_sp_write[it.target]; }
bool is_hunted(const SkillEffect& it) {
    return it.app.btl_chr_flg2[it.target] & battler_flag2::hunted;
}

/// Rolls whether an effect succeeds. Always fails if the attack was evaded.
bool roll_unless_evaded(const SkillEffect& it, int chance) {
    return it.roll_chance(it.app.atk_kaihi_flg ? 0 : chance);
}

void make_target_flinch(SkillEffect& it) {
    HirumuSet(it.app, it.target, it.wait);
    it.mark_as_hit();
}

void queue_damage(const SkillEffect& it, int amount, int kind) {
    BtlDamageReqCtrl_O(it.app, it.target, {.amount = amount, .kind = kind, .wait = it.base_wait});
}

/// Reduces the target's HP to 1. Doesn't affect enemies in boss battles.
void reduce_hp_to_one(SkillEffect& it) {
    it.shows_miss = true;
    if (it.is_target_boss()) return;
    it.mark_as_hit();
    if (displayed_hp(it) > 1) queue_damage(it, 1 - displayed_hp(it), damage_kind::silent_hp);
    it.show_message(message::hp_is_one);
}

void reduce_hp_and_ep_to_one(SkillEffect& it) {
    it.shows_miss = true;
    if (it.is_target_boss()) return;
    it.mark_as_hit();
    if (displayed_hp(it) > 1) queue_damage(it, 1 - displayed_hp(it), damage_kind::silent_hp);
    if (displayed_ep(it) != 1) queue_damage(it, 1 - displayed_ep(it), damage_kind::silent_ep);
    BtlMessageReq2(it.app, message::hp_and_mp_are_one, 90);
}

void lower_max_hp(SkillEffect& it) {
    GameLib& app = it.app;
    int& max_hp = app.btl_chr_hp_max[it.target];
    max_hp = std::max(1, max_hp - BtlHpCalc(max_hp, it.skill.param1));
    app.btl_chr_hp[it.target] = std::min(app.btl_chr_hp[it.target], max_hp);
    displayed_hp(it) = std::min(displayed_hp(it), max_hp);
    it.show_message(message::most_hp_shrank, 90);
}

void drain_gauge(SkillEffect& it) {
    if (!IsBtlChr(it.app, it.target) || it.app.btl_chr_bp_gauge_write[it.target] < 1) {
        it.shows_miss = true;
        return;
    }
    it.mark_as_hit();
    BtlBpAdd(it.app, it.target, -it.skill.param1);
    it.show_message(message::sp_shrank);
}

/// Sets the HP of a battler, limited to the range from 1 to its maximum.
void set_hp_above_zero(const SkillEffect& it, int idx, int hp) {
    GameLib& app = it.app;
    if (soubi_kouka_chk(app, idx, GearEffect::frail)) hp = std::min(hp, kFrailMaxHp);
    const int max_hp = std::max(1, app.btl_chr_hp_max[idx]);
    app.btl_chr_hp[idx] = app.btl_chr_hp_write[idx] = std::clamp(hp, 1, max_hp);
}
void set_ep(const SkillEffect& it, int idx, int ep) {
    GameLib& app = it.app;
    const int max_ep = std::max(0, app.btl_chr_sp_max[idx]);
    app.btl_chr_sp[idx] = app.btl_chr_sp_write[idx] = std::clamp(ep, 0, max_ep);
}

void swap_hp(SkillEffect& it) {
    it.shows_miss = true;
    if (!it.app.normalBtlMode) return;
    const int actor_hp = it.app.btl_chr_hp[it.actor], target_hp = it.app.btl_chr_hp[it.target];
    set_hp_above_zero(it, it.actor, target_hp);
    set_hp_above_zero(it, it.target, actor_hp);
    it.mark_as_hit();
    it.show_message(message::hp_exchanged);
}

constexpr EffectHandler kEarlySpecialHandlers[] = {
    {SkillCode::acts_again,
     [](SkillEffect& it) {
         const bool at_once = it.skill.param3 == 99;
         (at_once ? it.app.two_active_flg_renzoku : it.app.two_active_flg) = true;
         it.mark_as_hit();
     }},
    {SkillCode::always_lands, [](SkillEffect& it) { it.mark_as_hit(); }},
    {SkillCode::calls_companion,
     [](SkillEffect& it) { it.mark_as_hit(); }},  // the companion has already been summoned
    {SkillCode::copies_companion, [](SkillEffect& it) { it.mark_as_hit(); }},
    {SkillCode::leaves_one_hp, reduce_hp_to_one},
    {SkillCode::leaves_one_hp_and_ep, reduce_hp_and_ep_to_one},
    {SkillCode::turns_round,
     [](SkillEffect& it) {
         if (it.is_target_boss() || !roll_unless_evaded(it, it.skill.param2)) return;
         turn_around(it.app, it.target);
         it.mark_as_hit();
     }},
    {SkillCode::lowers_most_hp, lower_max_hp},
    {SkillCode::drains_gauge, drain_gauge},
    {SkillCode::exchanges_hp, swap_hp},
    {SkillCode::delays,
     [](SkillEffect& it) {
         BtlSkillKouchokuSet(it.app, it.target, it.app.selectSkillIdx);
         it.mark_as_hit();
     }},
};

void make_target_flinch_if(SkillEffect& it, bool condition) {
    if (condition) make_target_flinch(it);
}

void flinch_and_act_again(SkillEffect& it) {
    if (!roll_unless_evaded(it, it.value)) return;
    make_target_flinch(it);
    if (it.skill.effect2 == SkillCode::acts_again_after_flinch) it.app.two_active_flg = true;
}

void prolong_flinch(SkillEffect& it) {
    GameLib& app = it.app;
    const bool is_flinching = app.btl_chr_flg3[it.target] & battler_flag3::flinched;
    if (!is_flinching || !it.roll_chance(it.skill.param1)) return;
    ++app.btl_stat_chk_start_cnt[it.target][counter::flinched];
    ++app.btl_stat_chk_max_cnt[it.target][counter::flinched];
    it.show_message(message::states_last_longer);
    it.mark_as_hit();
}

void spread_element(SkillEffect& it) {
    GameLib& app = it.app;
    if (!it.is_target_enemy()) return;
    const auto element = app.btl_emy_zoku[enemy_index(it)];
    for (int idx = app.btl_ply_max; idx < app.btl_chr_max; ++idx) {
        if (!is_summoned(app, idx)) app.btl_emy_zoku[idx - app.btl_ply_max] = element;
    }
    it.show_message(message::enemies_share_weakness);
    it.mark_as_hit();
}

void provoke_target(SkillEffect& it) {
    constexpr int kTurns = 4;
    it.give_state({counter::provoked, FlagWord::flags3, battler_flag3::provoked}, kTurns);
    if (it.is_target_enemy()) {
        it.app.btl_emy_atk_tag[enemy_index(it)] = static_cast<std::int8_t>(it.actor);
    }
}

/// Gives the target the state `damage_reduced`. If the target already has this state, the stronger
/// one is kept.
void reduce_target_damage(SkillEffect& it) {
    constexpr int kTurns = 3;
    auto& reduction = it.app.BtlDamDownValue[it.target];
    const bool is_weakened = it.app.btl_chr_flg3[it.target] & battler_flag3::damage_reduced;
    it.mark_as_hit();
    if (is_weakened && it.skill.param1 <= reduction) return;
    it.give_state({counter::less_damage, FlagWord::flags3, battler_flag3::damage_reduced}, kTurns);
    reduction = it.skill.param1;
}

void remove_guards(SkillEffect& it) {
    GameLib& app = it.app;
    BtlReflectAndMukouFlgReset(app, it.target);
    app.btl_chr_flg2[it.target] &=
        ~(battler_flag2::physical_damage_1 | battler_flag2::energy_damage_1);
    if (it.is_target_enemy())
        app.monster_dat_tbl[enemy_index(it)][enemy_row::flags] &= ~enemy_trait::no_blows;
    it.mark_as_hit();
    it.show_message(message::mirrors_and_guards_ended, 90);
}

/// Moves a party member to another row, unless that would leave the front row empty.
void move_to_row(SkillEffect& it, int row) {
    constexpr int kFrames = 16;
    GameLib& app = it.app;
    const int current_row = app.btl_chr_pos[it.target];
    const bool is_last_in_front = current_row == row::front && GetForwardChrValue(app) <= 1;
    if (it.is_target_enemy() || is_last_in_front || row == current_row) return;
    // Show a message, because the rows are so close together that a move to the next row is hardly
    // visible.
    if (!std::exchange(app.IsBtlSkillPosChange, true)) it.show_message(message::line_disturbed, 90);
    const int cell = app.btl_chr_area[it.target] + (row - current_row) * kPartyColumns;
    move_to_cell(app, it.target, cell, kFrames);
}

void set_enemy_element(const SkillEffect& it, int element) {
    it.app.btl_emy_zoku[enemy_index(it)] = static_cast<std::int8_t>(element);
}

void give_own_element(SkillEffect& it) {
    constexpr const char* kNames[] = {"火属性", "水属性", "土属性", "風属性", "光属性", "闇属性"};
    const int element = GetBtlActChrZoku(it.app, GetCharaID(it.app, it.actor));
    if (element < 0 || element > 5 || !it.is_target_enemy()) return;
    set_enemy_element(it, element + 1);
    it.show_message(message::element_of_enemy_changed(kNames[element]));
}

/// Prepares a second skill, which is cast right after the current one.
void queue_second_skill(GameLib& app, int skill, BattleArea area) {
    app.doubleMagicFlg = true;
    app.doubleMagicIdx = skill;
    app.doubleMagicTargetIdx = static_cast<std::int16_t>(area);
}

void cast_light_on_dark_enemy(SkillEffect& it) {
    constexpr int kLightBlock = 4;
    GameLib& app = it.app;
    if (!it.is_target_enemy() || app.btl_emy_zoku[enemy_index(it)] != element::dark) return;
    const int skill = random_learned_attack(app, GetCharaID(app, it.actor), kLightBlock);
    if (skill == -1) return;
    app.Attack_Target = BtlChangeDeathTarget(app, app.Attack_Target, TargetReplacement::random);
    const int area = app.btl_chr_area[app.Attack_Target];
    queue_second_skill(app, skill, area);
    app.area_check = static_cast<std::int8_t>(area);
}

/// Makes an enemy that has planned a skill use a normal attack instead, with a chance of `value`
/// percent.
void cancel_planned_skill(SkillEffect& it) {
    it.mark_as_hit();
    if (!it.is_target_enemy()) return;
    auto& plan = it.app.btl_emy_act_keep[enemy_index(it)];
    if (plan[enemy_plan::action] != action::skill || !it.roll_chance(it.value)) return;
    plan[enemy_plan::action] = action::attack;
    plan[enemy_plan::skill] = 0;
    plan[enemy_plan::is_disrupted] = 1;
}

/// Shrinks the acting enemy back to its normal size after it has grown.
void shrink_to_normal_size(SkillEffect& it) {
    constexpr int kFrames = 60, kWait = 20;
    GameLib& app = it.app;
    it.mark_as_hit();
    if (!IsBtlEmyActionTurn(app) || std::exchange(app.oneChkKoukaFlg, true)) return;
    const auto& normal_scale = app.btl_chr_scale_kp[it.actor];
    app.sys->stage.scale_battler(app, it.actor, {normal_scale[0], normal_scale[1], normal_scale[2]},
                                 kFrames, kWait);
}

void restore_ep_after_theft(SkillEffect& it) {
    GameLib& app = it.app;
    if (!std::exchange(app.StealHitFlg, false)) return;
    app.btl_damage_point =
        BtlDamageReqCtrl_O(app, it.actor,
                           {.amount = BtlHpCalc(app.btl_chr_sp_max[it.actor], it.value),
                            .kind = damage_kind::ep,
                            .wait = it.total_wait()});
    app.isBtlDamageReq = true;
    it.mark_as_hit();
}

void drain_ep(SkillEffect& it) {
    const int ep = it.app.btl_chr_sp[it.target];
    if (!it.roll_chance(it.skill.power)) return;
    const int loss = it.skill.param3 == 100 ? ep - 1 : BtlHpCalc(ep, it.skill.param1);
    if (loss <= 0) return;
    BtlDamageReqCtrl(it.app, it.target,
                     {.amount = -loss, .kind = damage_kind::ep, .wait = it.total_wait()});
    it.app.isBtlDamageReq = true;
    it.show_message(message::ep_shrank);
    it.mark_as_hit();
}

void swap_hp_and_ep(SkillEffect& it) {
    GameLib& app = it.app;
    if (is_summoned(app, it.target)) return;
    const int hp = app.btl_chr_hp[it.target], ep = app.btl_chr_sp[it.target];
    set_hp_above_zero(it, it.target, ep);
    set_ep(it, it.target, hp);
    it.show_message(message::hp_and_ep_exchanged, 90);
}

void randomise_hp_and_ep(SkillEffect& it) {
    GameLib& app = it.app;
    const auto random_below = [&](int limit) { return srnd(app) % std::max(1, limit); };
    set_hp_above_zero(it, it.target, random_below(app.btl_chr_hp_max[it.target]));
    set_ep(it, it.target, random_below(app.btl_chr_sp_max[it.target]));
    it.show_message(message::hp_and_mp_changed, 90);
}

constexpr EffectHandler kLateSpecialHandlers[] = {
    {SkillCode::flinches, flinch_and_act_again},
    {SkillCode::flinches_one,
     [](SkillEffect& it) {
         const bool one = it.skill.hits > 0 && it.app.tag_set_idx_max / it.skill.hits == 1;
         make_target_flinch_if(it, one && it.roll_chance(it.skill.param1));
     }},
    {SkillCode::flinches_on_first_turn,
     [](SkillEffect& it) { make_target_flinch_if(it, it.app.btl_chr_turn[it.actor] == 1); }},
    {SkillCode::flinches_and_lowers_def,
     [](SkillEffect& it) {
         make_target_flinch_if(it, it.roll_chance(it.skill.param1));
         it.change_stat(stat::def, -it.skill.param2, 16);
         it.mark_as_hit();
     }},
    {SkillCode::lengthens_flinch, prolong_flinch},
    {SkillCode::shorter_waits_by_use,
     [](SkillEffect& it) {
         it.app.BtlWaitDownSkillUseFlg = true;
         it.mark_as_hit();
     }},
    {SkillCode::isolates,
     [](SkillEffect& it) {
         BtlChrKakuriSet(it.app, it.target);
         it.mark_as_hit();
     }},
    {SkillCode::pushes,
     [](SkillEffect& it) {
         const bool several = IsBtlAtkNumRandomSkill(it.app.selectSkillIdx);
         const int direction = several ? it.skill.param2 : it.skill.param3;
         BtlEmyPostionMove(it.app, it.target, static_cast<PushDirection>(direction));
         it.mark_as_hit();
     }},
    {SkillCode::shares_element, spread_element},
    {SkillCode::provokes, provoke_target},
    {SkillCode::exposes_user,
     [](SkillEffect& it) {
         it.app.btl_chr_flg3[it.actor] |= battler_flag3::double_damage;
         BtlStatusCounterSet(it.app, it.actor, counter::double_damage, 1, 1);
         it.mark_as_hit();
     }},
    {SkillCode::spends_charge,
     [](SkillEffect& it) {
         it.app.skl_count[it.actor] = 0;
         it.mark_as_hit();
     }},
    {SkillCode::weakens_damage, reduce_target_damage},
    {SkillCode::strips_guards, remove_guards},
    {SkillCode::sends_to_back,
     [](SkillEffect& it) {
         if (it.app.btl_chr_pos[it.target] == row::front) move_to_row(it, row::back);
     }},
    {SkillCode::sends_to_any_row,
     [](SkillEffect& it) {
         move_to_row(it, srnd(it.app) % kAreaRows);
         it.mark_as_hit();
     }},
    {SkillCode::changes_element,
     [](SkillEffect& it) {
         if (!it.is_target_enemy() || it.app.btl_emy_zoku[enemy_index(it)] == it.skill.param3)
             return;
         set_enemy_element(it, it.skill.param3);
         it.show_message(message::element_of_target_changed, 90);
         it.mark_as_hit();
     }},
    {SkillCode::gives_own_element, give_own_element},
    {SkillCode::answers_dark_with_light, cast_light_on_dark_enemy},
    {SkillCode::comes_sooner_after_paralysed,
     [](SkillEffect& it) {
         if (it.app.btl_chr_stat[it.target] & ailment::paralysis) it.app.tag_emy_mahi_flg = true;
     }},
    {SkillCode::halves_agl,
     [](SkillEffect& it) {
         it.give_state({counter::half_speed, FlagWord::flags2, battler_flag2::half_speed}, 3);
         it.show_message(message::slowed_for_a_while);
     }},
    {SkillCode::lowers_most_hp_to_one,
     [](SkillEffect& it) {
         if (it.app.btl_chr_hp_max[it.target] == 1) return;
         it.app.btl_chr_hp_max[it.target] = 1;
         set_hp_above_zero(it, it.target, 1);
         it.show_message(message::most_hp_is_one);
         it.mark_as_hit();
     }},
    {SkillCode::rare_drop,
     [](SkillEffect& it) {
         it.app.isRareDrop = true;
         it.mark_as_hit();
     }},
    {SkillCode::wakes_nobody,
     [](SkillEffect& it) {
         it.app.other_flg |= action_flag::no_waking;
         it.mark_as_hit();
     }},
    {SkillCode::casts_body_skill_on_hunted,
     [](SkillEffect& it) {
         if (it.is_target_enemy() && is_hunted(it)) it.app.BtlRanBsklUseFlg = true;
     }},
    {SkillCode::hastens_companions_on_hunted,
     [](SkillEffect& it) {
         if (is_hunted(it)) it.app.BtlTagBreakHitogataQuickFlg = true;
     }},
    {SkillCode::calls_companions_on_hunted,
     [](SkillEffect& it) {
         if (is_hunted(it) && it.roll_chance(it.skill.param1)) it.app.PetShoukanChk = true;
     }},
    {SkillCode::shrinks_back, shrink_to_normal_size},
    {SkillCode::ep_after_theft, restore_ep_after_theft},
    {SkillCode::spoils_plan, cancel_planned_skill},
    {SkillCode::drains_ep, drain_ep},
    {SkillCode::swaps_hp_with_ep, swap_hp_and_ep},
    {SkillCode::draws_hp_and_ep, randomise_hp_and_ep},
    {SkillCode::own_agl_for_good,
     [](SkillEffect& it) {
         GameLib& app = it.app;
         app.btl_chr_agl2[it.actor] = static_cast<std::int16_t>(
             std::min(it.skill.param1 * app.btl_chr_agl[it.actor] / 100, 32'000));
         it.mark_as_hit();
         it.show_message(message::speed_rose_for_good, 90);
     }},
};

}  // namespace

const std::span<const EffectHandler> kEarlySpecialEffects{kEarlySpecialHandlers};
const std::span<const EffectHandler> kLateSpecialEffects{kLateSpecialHandlers};

bool is_instant_death(const SkillEffect& it) {
    switch (it.code) {
        case SkillCode::kills:
        case SkillCode::kills_weakened:
        case SkillCode::kills_marked:
            return true;
        case SkillCode::kills_by_element:
            return IsBtlSkillJakuten(it.app, current_action(it.app), it.target, it.skill.param3);
        default:
            return false;
    }
}

int instant_death_chance(const SkillEffect& it) {
    GameLib& app = it.app;
    const int max_hp = app.btl_chr_hp_max[it.target], status = app.btl_chr_stat[it.target];
    if (it.is_target_boss()) return 0;
    if (it.code == SkillCode::kills_marked) {
        if (status & ailment::severe_mark) return 100;
        return status & ailment::mark ? it.skill.param1 : 0;
    }
    int chance = it.value + it.gear_bonus(GearEffect::kills_more);
    if (it.skill.effect2 == SkillCode::likelier_kill_of_hurt && max_hp > 0) {
        chance = static_cast<int>(std::int64_t{chance} * (max_hp - displayed_hp(it)) / max_hp);
    }
    if (it.skill.effect1 == SkillCode::kills_weakened && displayed_hp(it) <= max_hp / 2)
        chance = 100;
    if (it.skill.effect2 == SkillCode::likelier_kill_when_brave &&
        (app.btl_chr_flg2[it.actor] & battler_flag2::critical_up)) {
        chance += it.skill.param2;
    }
    const bool variant =
        app.btl_chr_flg2[it.target] & (battler_flag2::large_variant | battler_flag2::rapid_variant);
    return variant && chance != 100 ? chance / 2 : chance;
}

/// Adds gold to the battle's reward for hitting an enemy.
void add_gold_reward(const SkillEffect& it) {
    GameLib& app = it.app;
    if (!it.is_target_enemy()) return;
    const auto levels = GetBtlEmyParamLvTbl(app, it.target, app.btl_chr_lv[it.target]);
    const int gold =
        BtlEmyDataGet(app.monster_dat_tbl[enemy_index(it)][enemy_row::gold], levels[7], 7);
    app.btl_get_gold_bonus += gold + BtlHpCalc(gold, BtlEmyExpRateGet(app, it.target));
}

void finish_attack_effect(SkillEffect& it) {
    GameLib& app = it.app;
    const int skill = app.selectSkillIdx, area = app.btl_chr_skill_tag[it.actor];
    if (it.code == SkillCode::may_repeat) {
        const bool may_repeat = !std::exchange(app.oneChkKoukaFlg, true) && app.isRandSkillAtari &&
                                BtlLivingCountGet(app, BattlerGroup::enemies) != 0;
        const bool can_use_skill = IsBtlEmyActionTurn(app) || IsBtlSkillUseOK(app, it.actor, skill);
        if (may_repeat && can_use_skill) queue_second_skill(app, skill, area);
    }
    if (it.code == SkillCode::repeats_on_hunted && is_hunted(it) && !app.doubleMagicFlg &&
        it.roll_chance(it.value + it.gear_bonus(GearEffect::repeats_on_hunted))) {
        queue_second_skill(app, skill, area);
    }
    if (app.attack_hit_flg) {
        const bool deals_no_damage =
            it.skill.type > skill_type::combined && it.code != SkillCode::changes_atk_and_def;
        if (deals_no_damage && !it.is_target_enemy()) play_damage_animation(app, it.target);
    } else if (it.shows_miss && it.code != SkillCode::none &&
               !IsSkillFlgSame(skill, SkillCode::steals)) {
        MissDrawRequest(app, it.target, it.total_wait());
        it.wait = 16;
    }
    if (it.code == SkillCode::gold_by_hit) add_gold_reward(it);
    if (it.code == SkillCode::hastens_neighbours && !std::exchange(app.oneChkKoukaFlg, true)) {
        for (int idx = 0; idx < app.btl_ply_max; ++idx) {
            const bool is_neighbour =
                idx != it.actor &&
                IsBtlAreaRinsetu(app.btl_chr_area[it.actor], app.btl_chr_area[idx]);
            if (is_neighbour) BtlKasokuSet(app, idx, it.skill.param1);
        }
    }
}

}  // namespace seirinki
