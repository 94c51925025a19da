// Support skill effects that give turns, rewards and other unusual benefits.

#include <algorithm>
#include <cmath>
#include <string>
#include <utility>

#include "battle/actions/ailments.h"
#include "battle/actions/skill_effect_handlers.h"
#include "battle/actions/turn_speed.h"
#include "battle/flow/battlers.h"
#include "battle/flow/enemies.h"
#include "battle/flow/messages.h"
#include "battle/flow/timeline.h"
#include "battle/formations.h"
#include "messages/battle.h"
#include "state/battler_flags.h"
#include "state/game_system.h"
#include "state/message_flags.h"

namespace seirinki {
namespace {

std::int8_t to_int8(int value) { return static_cast<std::int8_t>(value); }

/// Gives the target several actions in a row. After the last one, the target loses its next two
/// turns or, with some skills, dies.
void release_limiter(SkillEffect& it) {
    GameLib& app = it.app;
    app.btl_chr_flg2[it.target] |= battler_flag2::two_actions | battler_flag2::action_series;
    (it.skill.param3 == 100 ? app.renzokuKoudouDeathFlg : app.renzokuKoudouFlg) = true;
    app.renzoku_koudou_cnt = to_int8(it.skill.power);
    app.action_two_flg[it.target] = false;
    it.mark_as_hit();
    it.show_message(message::limiter_released);
}

void add_chain_hits(SkillEffect& it) {
    BtlComboNumForDrawCtrlAdd(it.app, it.skill.param1, true);
    BtlMessageReq2(it.app, message::more_hits(std::to_string(it.skill.param1)), 90);
}

/// Turns an enemy into one of the stronger variants of its kind.
void turn_into_variant(SkillEffect& it) {
    GameLib& app = it.app;
    const int idx = it.target, enemy_index = idx - app.btl_ply_max;
    int& flags = app.btl_chr_flg2[idx];
    if (!it.is_target_enemy() ||
        (flags & (battler_flag2::large_variant | battler_flag2::rapid_variant)))
        return;
    it.mark_as_hit();
    const bool large = it.skill.power == 0;
    flags |= battler_flag2::mutated |
             (large ? battler_flag2::large_variant : battler_flag2::rapid_variant);
    app.btl_chr_heni_use_idx[idx] = it.actor;
    const auto levels = GetBtlEmyParamLvTbl(app, idx, app.btl_chr_lv[idx]);
    const auto& row = app.monster_dat_tbl[enemy_index];
    const auto more = [&](int column, int value, int now) {
        const int then = BtlEmyDataGet(row[column], levels[value], value);
        return static_cast<std::int16_t>(std::clamp(then - now, 0, 32'000));
    };
    if (large) {
        app.btl_chr_atk2[idx] = more(enemy_row::atk, 1, app.btl_chr_atk[idx]);
        app.btl_chr_mnd2[idx] = more(enemy_row::mnd, 3, app.btl_chr_mnd[idx]);
    }
    app.btl_chr_agl2[idx] = more(enemy_row::agl, 5, app.btl_chr_agl[idx]);
    app.sys->stage.refresh_colours(app, idx);
    it.show_message(message::enemy_changed);
}

/// Swaps the HP and EP of the actor and the target, limited to each battler's maximum.
void swap_hp_and_ep_with_target(SkillEffect& it) {
    GameLib& app = it.app;
    std::swap(app.btl_chr_hp[it.actor], app.btl_chr_hp[it.target]);
    std::swap(app.btl_chr_sp[it.actor], app.btl_chr_sp[it.target]);
    for (const int idx : {it.actor, it.target}) {
        app.btl_chr_hp[idx] = std::min(app.btl_chr_hp[idx], app.btl_chr_hp_max[idx]);
        app.btl_chr_sp[idx] = std::min(app.btl_chr_sp[idx], app.btl_chr_sp_max[idx]);
        app.btl_chr_hp_write[idx] = app.btl_chr_hp[idx];
        app.btl_chr_sp_write[idx] = app.btl_chr_sp[idx];
    }
    it.show_message(message::hp_and_ep_exchanged);
}

void inflict_poison(SkillEffect& it) {
    BtlBadStatusSet(it.app, it.target, ailment_id::poison, {.chance = it.value, .wait = it.wait});
    if (it.app.attack_hit_flg) {
        it.app.btl_poison_set_chr[it.target] = static_cast<std::int16_t>(it.actor);
    }
}

/// Finishes a skill that calls, splits or merges enemies, and makes the battle check again whether
/// it is over.
void finish_enemy_call(SkillEffect& it) {
    GameLib& app = it.app;
    app.btl_moji_flg &= ~(message_flag::blocks_action | message_flag::blocks_arrivals);
    if (it.code == SkillCode::splits && !(app.other_flg & action_flag::enemies_arrived)) return;
    app.other_flg &= ~action_flag::enemies_arrived;
    app.btlPhaEndChk = 0;
    BtlMessageClear(app);
    it.mark_as_hit();
}

/// Permanently enlarges an enemy by adding 0.2 to its scale.
void enlarge_enemy(SkillEffect& it) {
    constexpr float kScaleIncrease = 0.2f;
    constexpr int kFrames = 40;
    if (!it.is_target_enemy()) return;
    const auto& scale = it.app.btl_chr_scale[it.target];
    const Vec3 size(scale[0] + std::copysign(kScaleIncrease, scale[0]), scale[1] + kScaleIncrease,
                    1);
    it.app.sys->stage.scale_battler(it.app, it.target, size, kFrames, 0);
    it.mark_as_hit();
    it.show_message(message::grew_a_little, 40);
}

constexpr EffectHandler kSpecialSupportHandlers[] = {
    {SkillCode::releases_limiter, release_limiter},
    {SkillCode::acts_twice,
     [](SkillEffect& it) {
         it.app.btl_chr_flg2[it.target] |= battler_flag2::two_actions;
         it.app.btl_chr_turn[it.target] = 1;
         it.app.btl_chr_kisuu_turn_cnt[it.target] = 0;
         it.show_message(message::acts_twice_now);
     }},
    {SkillCode::acts_again,
     [](SkillEffect& it) {
         const bool at_once = it.skill.param3 == 99;
         (at_once ? it.app.two_active_flg_renzoku : it.app.two_active_flg) = true;
         it.mark_as_hit();
     }},
    {SkillCode::gives_turn,
     [](SkillEffect& it) {
         if (it.target == it.actor) return;
         BtlSkillQuickSet(it.app, it.target, it.app.selectSkillIdx);
         it.app.turnQuickSkillUseFlg = true;
         it.mark_as_hit();
     }},
    {SkillCode::hastens,
     [](SkillEffect& it) {
         BtlSkillKasokuSet(it.app, it.target, it.app.selectSkillIdx, it.code);
         it.mark_as_hit();
     }},
    {SkillCode::hastens_for_full_gauge,
     [](SkillEffect& it) {
         BtlKasokuSet(it.app, it.target, it.skill.param1);
         it.mark_as_hit();
     }},
    {SkillCode::more_experience,
     [](SkillEffect& it) {
         it.app.btl_exp_up_flg = true;
         it.mark_as_hit();
     }},
    {SkillCode::more_gold,
     [](SkillEffect& it) {
         it.app.btl_gold_up_flg = true;
         it.mark_as_hit();
     }},
    {SkillCode::more_points,
     [](SkillEffect& it) {
         it.app.btl_sp_up_flg = true;
         it.mark_as_hit();
     }},
    {SkillCode::works_once,
     [](SkillEffect& it) {
         it.app.hajaUseFlg[it.actor] = true;
         it.mark_as_hit();
     }},
    {SkillCode::always_helps, [](SkillEffect& it) { it.mark_as_hit(); }},
    {SkillCode::escapes,
     [](SkillEffect& it) {
         it.app.SupportEscapeFlg = true;
         it.mark_as_hit();
     }},
    {SkillCode::splits, finish_enemy_call},
    {SkillCode::unites, finish_enemy_call},
    {SkillCode::calls_friends, finish_enemy_call},
    {SkillCode::lengthens_chain, add_chain_hits},
    {SkillCode::calls_companion,
     [](SkillEffect& it) { it.mark_as_hit(); }},  // the companion has already been summoned
    {SkillCode::grows, enlarge_enemy},
    {SkillCode::charges,
     [](SkillEffect& it) {
         it.app.skl_count[it.target] =
             to_int8(it.app.skl_count[it.target] + to_int8(it.skill.power));
         it.mark_as_hit();
     }},
    {SkillCode::makes_variant, turn_into_variant},
    {SkillCode::copies_hp,
     [](SkillEffect& it) {
         if (!it.is_target_enemy()) return;
         it.app.btl_chr_hp[it.actor] = it.app.btl_chr_hp_write[it.actor] =
             it.app.btl_chr_hp[it.target];
         BtlMessageReq(it.app, message::hp_copied(BtlEmyNameGet(it.app, it.target)), {}, 90);
     }},
    {SkillCode::links_lives,
     [](SkillEffect& it) {
         it.app.BtlHpLinkIdx[it.target] = it.actor;
         it.app.BtlHpLinkIdx[it.actor] = it.target;
         it.show_message(message::souls_are_shared, 90);
     }},
    {SkillCode::exchanges_hp_and_ep, swap_hp_and_ep_with_target},
    {SkillCode::strengthens_formation,
     [](SkillEffect& it) {
         int& marks = it.app.btl_chr_flg3[it.target];
         if (marks & battler_flag3::formation_bonus_up) return;
         marks |= battler_flag3::formation_bonus_up;
         JinkeiParaChangeSet(it.app, it.target);
     }},
    {SkillCode::poisons, inflict_poison},
    {SkillCode::seals,
     [](SkillEffect& it) {
         BtlBadStatusSet(it.app, it.target, ailment_id::seal,
                         {.chance = it.skill.param1, .wait = it.wait});
     }},
};

}  // namespace

const std::span<const EffectHandler> kSpecialSupportEffects{kSpecialSupportHandlers};

}  // namespace seirinki
