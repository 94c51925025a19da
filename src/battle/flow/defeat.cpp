#include "battle/flow/defeat.h"

#include <algorithm>
#include <utility>

#include "battle/actions/poses.h"
#include "battle/actions/skill_action.h"
#include "battle/actions/skill_properties.h"
#include "battle/actions/status_counters.h"
#include "battle/actions/status_reset.h"
#include "battle/flow/battle_series.h"
#include "battle/flow/battler_effects.h"
#include "battle/flow/battlers.h"
#include "battle/flow/enemies.h"
#include "battle/flow/enemy_areas.h"
#include "battle/flow/enemy_rewards.h"
#include "battle/flow/messages.h"
#include "battle/flow/target_cursor.h"
#include "battle/flow/targets.h"
#include "battle/flow/timeline.h"
#include "battle/formations.h"
#include "battle/motions.h"
#include "battle/result/chests.h"
#include "battle/result/drops.h"
#include "common/clear.h"
#include "common/random.h"
#include "data/tables/encounters.h"
#include "data/tables/skills.h"
#include "effects/battle_effects.h"
#include "messages/battle.h"
#include "party/equipped_gear.h"
#include "party/gold_and_statistics.h"
#include "party/roster.h"
#include "platform/sound.h"
#include "state/battler_flags.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

constexpr int kPracticeEnemy = 999;  ///< the enemy of the practice battle
constexpr int kCoreEnemy = 2;        ///< an enemy; when it falls, all others fall, too

bool has_pending_revival(const GameLib& app, int idx) {
    return (app.btl_chr_flg[idx] & battler_flag::will_revive_partly) ||
           (app.btl_chr_flg3[idx] & (battler_flag3::will_revive_with_full_hp |
                                     battler_flag3::will_revive_with_full_hp_and_ep));
}

/// Cancels a battler's remaining actions if it falls during its own turn.
void cancel_own_actions(GameLib& app, int idx) {
    if (!IsBtlActiveChr(app, idx)) return;
    app.other_flg |= action_flag::actor_is_gone;
    clear(app.renzoku_koudou_cnt, app.active_taiki[idx], app.two_active_flg,
          app.two_active_flg_renzoku, app.isNorAtkTuigeki, app.daishouFastTurnFlg,
          app.isJakutenTuigeki, app.isJakutenTuigekiAll, app.isJakutenTuigekiEnd,
          app.isJakutenTuigekiDamDown);
}

/// Changes back the enemies that this battler had turned into variants.
void revert_variants(GameLib& app, int idx) {
    for (int other = app.btl_ply_max; other < app.btl_chr_max; ++other) {
        if (app.btl_chr_heni_use_idx[other] != idx ||
            !(app.btl_chr_flg2[other] & battler_flag2::mutated))
            continue;
        app.btl_chr_flg2[other] &=
            ~(battler_flag2::mutated | battler_flag2::large_variant | battler_flag2::rapid_variant);
        clear(app.btl_chr_atk2[other], app.btl_chr_def2[other], app.btl_chr_mnd2[other],
              app.btl_chr_mdef2[other], app.btl_chr_agl2[other]);
        app.sys->stage.refresh_colours(app, other);
        BtlMessageReq(app, message::change_ended, {}, 60);
    }
}

void clear_as_target(GameLib& app, int idx) {
    std::ranges::replace(app.tag_lock_idx, idx, std::int8_t{kNoBattler});
    for (int enemy_index = 0; enemy_index < kEnemyBattlers; ++enemy_index) {
        if (app.btl_emy_atk_tag[enemy_index] != idx) continue;
        app.btl_emy_atk_tag[enemy_index] = kNoBattler;
        app.btl_chr_flg3[app.btl_ply_max + enemy_index] &= ~battler_flag3::provoked;
    }
}

/// Prepares a member's revival if its equipment grants one and the member has stored enough energy
/// (`btl_ply_enazi`). Otherwise, returns false.
bool prepare_gear_revival(GameLib& app, int idx) {
    constexpr int kHpPercent = 30;
    const int needed_energy = soubi_kouka_chk(app, idx, GearEffect::revival_at_stored_energy);
    if (!needed_energy || (app.btl_chr_flg[idx] & battler_flag::will_revive_partly)) return false;
    if (app.btl_chr_rerays_value[idx] >= kHpPercent || app.btl_ply_enazi[idx] < needed_energy)
        return false;
    app.btl_chr_flg[idx] |= battler_flag::will_revive_partly;
    app.btl_chr_rerays_value[idx] = kHpPercent;
    return true;
}

/// Raises ATK and DEF of members whose equipment makes them stronger each time an ally falls.
void strengthen_avengers(GameLib& app) {
    constexpr int kMaxAllies = 10;
    for (int idx = 0; idx < BtlPlayerMaxGet(app); ++idx) {
        const int gain = soubi_kouka_chk(app, idx, GearEffect::atk_and_def_per_defeated_ally);
        if (!gain || app.btl_chr_hp[idx] < 1) continue;
        int& per_mille = app.AvengeParUp[idx];
        per_mille = std::min(per_mille + gain, kMaxAllies * gain);
        app.btl_chr_atk2[idx] = static_cast<std::int16_t>(app.btl_chr_atk[idx] * per_mille / 1000);
        app.btl_chr_def2[idx] = static_cast<std::int16_t>(app.btl_chr_def[idx] * per_mille / 1000);
    }
}

/// Lets a companion's master act immediately when the companion falls, if the master's equipment
/// has that effect.
void hasten_master(GameLib& app, int idx) {
    const int master = app.btl_master_idx[idx];
    if (!IsBtlPlayer(app, master) || app.btl_chr_hp_write[master] < 1) return;
    if (!soubi_kouka_chk(app, master, GearEffect::immediate_turn_on_companion_defeat)) return;
    app.btl_act_que_time_cnt[master] = 0;
    BtlMessageReq(app, message::acts_sooner(BtlChrNameGet(app, master)), {}, 60);
    show_battler_effect(app, kEffectHastened, master, {.blocks_battle = false});
}

void defeat_member(GameLib& app, int idx, bool has_revival) {
    const bool will_revive = prepare_gear_revival(app, idx) || has_revival;
    ++app.btl_ply_death;
    clear_as_target(app, idx);
    app.sys->stage.animate_party(app, idx, party_motion::death);
    if (is_summoned(app, idx)) hasten_master(app, idx);
    if (will_revive) return;
    if (!IsBtlPlayer(app, idx)) {
        app.btl_chr_area[idx] = kNoBattler;
        app.sys->stage.hide_companion(app, idx);
    }
    app.btl_ply_enazi[idx] = 0;
    NowBtlJinkeiTypeSet(app);
    strengthen_avengers(app);  // after the formation update, which overwrites these values
}

/// Uses the same skill again on a random living enemy, if any is left.
void repeat_skill_on_next_enemy(GameLib& app) {
    const int next = BtlChangeDeathTarget(app, app.Attack_Target, TargetReplacement::random);
    if (next < app.btl_ply_max || app.btl_chr_hp[next] < 1) return;
    queue_follow_up_skill(app, app.selectSkillIdx, app.btl_chr_area[next]);
}

/// Applies the skills and equipment that reward a member for defeating an enemy.
void apply_kill_rewards(GameLib& app) {
    constexpr int kMaxCountedKills = 100, kDamageBonusTurns = 2;
    const int winner = acting_battler(app);
    if (!IsBtlPlayer(app, winner)) return;
    if (soubi_kouka_chk(app, winner, GearEffect::damage_per_kill)) {
        app.btlKillEmyValue[winner] =
            static_cast<std::int8_t>(std::min(kMaxCountedKills, app.btlKillEmyValue[winner] + 1));
    }
    app.killKasokuValue += soubi_kouka_chk(app, winner, GearEffect::haste_on_kill);
    // Some of these effects only count as the first effect of a skill.
    const SkillRow skill = skill_row(app.selectSkillIdx);
    const auto has_effect = [&](SkillCode effect) {
        return IsSkillFlgSame(app.selectSkillIdx, effect);
    };
    if (skill.effect1 == SkillCode::extra_action_on_kill) app.two_active_flg_renzoku = true;
    if (has_effect(SkillCode::no_delay_on_kill)) app.use_skill_kill_flg = true;
    if (skill.effect1 == SkillCode::ep_refund_on_kill) app.kill_ep_heel_flg = true;
    if (has_effect(SkillCode::energy_damage_bonus_on_kill)) {
        app.btl_chr_flg2[winner] |= battler_flag2::energy_damage_up;
        BtlStatusCounterSet(app, winner, counter::energy_damage_up, kDamageBonusTurns,
                            kDamageBonusTurns);
    }
    if (has_effect(SkillCode::repeat_on_kill) && srnd(app) % 100 < skill.param1)
        repeat_skill_on_next_enemy(app);
}

/// Prepares the revival of an enemy whose life is linked to another one, as long as the other one
/// is alive. Returns false if both have fallen, or if there is no link.
bool prepare_link_revival(GameLib& app, int idx) {
    constexpr int kHpPercent = 25;
    const int linked_enemy = app.BtlHpLinkIdx[idx];
    if (app.normalBtlMode || !is_battler(linked_enemy)) return false;
    if (app.btl_chr_hp_write[linked_enemy] < 1) {
        for (const int enemy : {idx, linked_enemy}) {
            app.btl_chr_flg[enemy] &= ~battler_flag::will_revive_partly;
            app.btl_chr_rerays_value[enemy] = 0;
        }
        return false;
    }
    app.BtlLinkReraysFlg = true;
    app.btl_chr_flg[idx] |= battler_flag::will_revive_partly;
    app.btl_chr_rerays_value[idx] = kHpPercent;
    return true;
}

/// Removes the benefits that a helper gave to the boss, after the helper has fallen.
void remove_helper_benefits(GameLib& app, int kind) {
    struct HelperBenefit {
        int helper_kind;
        int flag = 0, flag2 = 0, flag3 = 0;
        int counter = -1;  // -1 = the benefit has no counter
    };
    constexpr int kHealingCore = 28, kGeminiCore = 29, kReflectingCore = 201;
    constexpr HelperBenefit kBenefits[] = {
        {.helper_kind = kHealingCore,
         .flag3 = battler_flag3::heals_each_turn,
         .counter = counter::heals_each_turn},
        {.helper_kind = kGeminiCore, .flag2 = battler_flag2::two_actions},
        {.helper_kind = kReflectingCore,
         .flag = battler_flag::reflects_energy,
         .counter = counter::guard}};
    const int boss = app.btl_ply_max;
    for (const HelperBenefit& benefit : kBenefits) {
        if (benefit.helper_kind != kind) continue;
        app.btl_chr_flg[boss] &= ~benefit.flag;
        app.btl_chr_flg2[boss] &= ~benefit.flag2;
        app.btl_chr_flg3[boss] &= ~benefit.flag3;
        if (benefit.counter < 0) continue;
        clear(app.btl_chr_stat_counter[boss][benefit.counter],
              app.btl_stat_chk_start_cnt[boss][benefit.counter],
              app.btl_stat_chk_max_cnt[boss][benefit.counter]);
    }
}

void defeat_other_enemies(GameLib& app, int idx) {
    for (int other = app.btl_ply_max; other < app.btl_chr_max; ++other) {
        if (other == idx || app.btl_chr_hp[other] < 1) continue;
        app.btl_chr_flg[other] &= ~battler_flag::will_revive_partly;
        app.btl_chr_flg3[other] &= ~battler_flag3::will_revive_with_full_hp_and_ep;
        BtlDeathSet(app, other, DefeatReason::defeated);
    }
}

void show_defeat_effect(GameLib& app, int idx) {
    if (defeated_enemies_stay(app)) return;
    struct DefeatEffect {
        int effect_id, wait;
        int short_wait;  // if battle effects are turned off
    };
    constexpr DefeatEffect kVanish{6, 36, 12}, kCoreBreak{708, 10, 6};
    const DefeatEffect effect = is_core_enemy(enemy_kind(app, idx)) ? kCoreBreak : kVanish;
    // If several enemies fall in one action, only the first effect has a sound.
    const bool is_secondary = std::exchange(app.deathEfeReqFlg, true);
    show_battler_effect(app, effect.effect_id, idx,
                        {.wait = IsBtlEffectDrawOk(app) ? effect.wait : effect.short_wait,
                         .is_secondary = is_secondary});
}

/// Returns the effect that shows the coins of a defeated enemy. Larger enemies drop more coins.
/// Metal enemies have effects of their own.
int coin_effect(const GameLib& app, int idx) {
    constexpr int kCoins[] = {990, 991, 992};  // few to many
    constexpr int kEvenKindMetalCoins = 993, kOddKindMetalCoins = 995;
    const int kind = enemy_kind(app, idx);
    const bool has_metal_body = app.btl_chr_def[idx] == -1 && !IsBtlEnemyTakarabako(app, idx);
    if (has_metal_body) return kind % 2 ? kOddKindMetalCoins : kEvenKindMetalCoins;
    const int size = app.monster_dat_tbl[idx - app.btl_ply_max][enemy_row::size];
    if (size == enemy_size::all_areas) return kCoins[2];
    const bool is_large =
        app.normalBtlMode && (app.btl_chr_flg2[idx] & battler_flag2::large_variant);
    if (size == enemy_size::column) return is_large ? kCoins[2] : kCoins[1];
    return is_large ? kCoins[1] : kCoins[0];
}

void show_coins(GameLib& app, int idx) {
    const auto& row = app.monster_dat_tbl[idx - app.btl_ply_max];
    const bool has_reward = row[enemy_row::exp] > 0 || row[enemy_row::gold] > 0;
    const bool is_battle_unrewarded = is_quiet_battle(app) || get(app, saved::arena_battle) ||
                                      NonResultBtlChk(get(app, saved::monster_group));
    if (!has_reward || is_battle_unrewarded) return;
    show_battler_effect(
        app, coin_effect(app, idx), idx,
        {.wait = IsBtlEffectDrawOk(app) ? 36 : 12, .is_secondary = true, .blocks_battle = false});
}

void give_rewards(GameLib& app, int idx) {
    add_enemy_rewards(app, idx);
    show_coins(app, idx);
    BtlEmyDropItemSet(app, idx);
}

void defeat_enemy(GameLib& app, int idx, DefeatReason reason, bool will_revive) {
    constexpr int kFadeFrames = 80, kLongFadeFrames = 150;
    const int kind = enemy_kind(app, idx);
    bool revives_by_link = false;
    if (reason != DefeatReason::already_defeated) {
        apply_kill_rewards(app);
        revives_by_link = prepare_link_revival(app, idx);
    }
    forget_target(app, idx);
    app.btl_chr_flg[idx] |= battler_flag::fading_out;
    app.btldeathTime = is_core_enemy(kind) ? kLongFadeFrames : kFadeFrames;
    --app.btl_emy_max;
    if (is_summoned(app, idx)) {
        app.sys->stage.hide_companion(app, idx);
    } else if (reason != DefeatReason::merged) {
        if (!revives_by_link) give_rewards(app, idx);
        show_defeat_effect(app, idx);
    }
    if (!will_revive && !revives_by_link) {
        BtlEmyAreaDataDelete(app, idx);
        if (!IsRrevivalSkillUseBtl(app)) app.btl_chr_area[idx] = kNoBattler;
        app.btl_ply_enazi[idx] = 0;
    }
    if (is_core_enemy(kind)) defeat_other_enemies(app, idx);
    remove_helper_benefits(app, kind);
}

/// Opens a chest, which then stays instead of falling. Returns false for other enemies, and for
/// chests that are already open.
bool try_open_chest(GameLib& app, int idx) {
    if (!IsBtlEnemyTakarabako(app, idx) || (app.btl_chr_flg[idx] & battler_flag::chest_opened))
        return false;
    BtlEmyHakoOpen(app, idx);
    app.btl_chr_hp[idx] = app.btl_chr_hp_write[idx] = 1;
    --app.takara_num;
    forget_target(app, idx);
    app.sys->stage.animate_enemy(app, idx - app.btl_ply_max, enemy_motion::death);
    return true;
}

/// Makes the companions of a fallen battler fall, too.
void defeat_companions(GameLib& app, int master) {
    for (int idx = BtlPlayerMaxGet(app); idx < app.btl_chr_max; ++idx) {
        if (!is_summoned(app, idx) || app.btl_chr_hp[idx] < 1) continue;
        if (app.btl_master_idx[idx] != master) continue;
        app.btl_chr_flg2[idx] &= ~battler_flag2::counter_on_death;
        BtlDeathSet(app, idx, DefeatReason::defeated);
    }
}

/// Plays the death animation of an enemy that falls without a hit. If a hit defeated the enemy, the
/// animation has already been played.
void animate_defeat_without_hit(GameLib& app, int idx) {
    if (IsBtlEnemy(app, idx) && app.btl_chr_hp_write[idx] > 0)
        app.sys->stage.animate_enemy(app, idx - app.btl_ply_max, enemy_motion::death);
}

/// Updates the record for hits on an enemy that had already fallen, and resets their count.
void record_overkill(GameLib& app, int idx) {
    const int overkill_hits = app.over_kill_num[idx] - 1;  // without the deadly hit
    if (IsBtlEnemy(app, idx) && overkill_hits > 0)
        Update_Counter(app, saved::best_overkill, overkill_hits);
    app.over_kill_num[idx] = 0;
}

/// Whether the practice battle ends because of its number of turns. A prepared skill is still used.
bool is_practice_time_over(const GameLib& app) {
    constexpr int kPracticeTurns = 8;
    const bool has_prepared_skill =
        app.btl_chr_flg[acting_battler(app)] & battler_flag::skill_prepared;
    return app.btl_all_trun >= kPracticeTurns && !has_prepared_skill;
}

}  // namespace

bool is_core_enemy(int kind) { return kind == kCoreEnemy || kind == kPracticeEnemy; }

void BtlDeathSet(GameLib& app, int idx, DefeatReason reason) {
    if (!is_battler(idx)) return;
    const bool is_new_defeat = reason != DefeatReason::already_defeated;
    if (is_new_defeat) {
        cancel_own_actions(app, idx);
        if (reason == DefeatReason::defeated && try_open_chest(app, idx)) return;
        if (IsBtlEmyMimikku(app, idx)) BtlEmyMimikkuOpen(app, idx);
        revert_variants(app, idx);
        if (!app.countDownDeathFlg) app.btl_chr_flg2[idx] &= ~battler_flag2::explodes_on_death;
    }
    if (IsBtlChr(app, idx) && app.btl_chr_vector[idx]) face_opponents(app, idx);
    app.btl_chr_vector[idx] = 0;
    const bool will_revive = is_new_defeat && has_pending_revival(app, idx);
    if (reason == DefeatReason::defeated) animate_defeat_without_hit(app, idx);
    app.btl_chr_hp[idx] = app.btl_chr_hp_write[idx] = 0;
    BtlChangeParameterClear(app, idx, PersistentStates::keep);
    BtlActQueTblIdxDelete(app, idx);
    ++app.btl_chr_death;
    if (IsBtlChr(app, idx)) {
        if (is_new_defeat) snd_req_sub(app, sound::companion_defeated, kChannelEffect);
        defeat_member(app, idx, will_revive);
    } else {
        defeat_enemy(app, idx, reason, will_revive);
    }
    defeat_companions(app, idx);
    if (is_new_defeat) record_overkill(app, idx);
    BtlActOrderTblSet(app);
    ActMoveChgChk(app);
}

bool BtlWinChk(GameLib& app) {
    if (app.isBtlKyouseiEnd) {
        app.battle_kyousei_end_flg = true;
        return true;
    }
    const bool only_chests = app.takara_num >= app.btl_emy_max;
    if (is_practice_battle(app)) {
        if (!only_chests && !is_practice_time_over(app)) return false;
        app.battle_kyousei_end_flg = true;
        return true;
    }
    if (app.battle_kyousei_end_flg) return true;
    // A precious lure can call lumps of ore. They count as chests, but have to be defeated, too.
    return is_precious_lure(get(app, saved::monster_group)) ? app.btl_emy_max < 1 : only_chests;
}

bool IsRrevivalSkillUseBtl(const GameLib& app) {
    return GDAT::revivalSkillUseEmyGroup.contains(get(app, saved::monster_group));
}
bool NonResultBtlChk(EnemyGroupId group) { return GDAT::non_result_btl_tbl.contains(group); }
bool NonZenmetuBtlChk(EnemyGroupId group) { return GDAT::non_zenmetu_btl_tbl.contains(group); }
bool is_quiet_battle(const GameLib& app) {
    return GDAT::quiet_battles.contains(get(app, saved::monster_group));
}
bool defeated_enemies_stay(const GameLib& app) {
    return is_quiet_battle(app) && get(app, saved::monster_group) != kFinalBattleGroup;
}

}  // namespace seirinki
