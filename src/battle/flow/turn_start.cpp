#include "battle/flow/turn_start.h"

#include <algorithm>
#include <utility>

#include "battle/actions/changes.h"
#include "battle/actions/isolation.h"
#include "battle/actions/living.h"
#include "battle/battler_marks.h"
#include "battle/flow/battlers.h"
#include "battle/flow/enemy_targets.h"
#include "battle/flow/messages.h"
#include "battle/formations.h"
#include "battle/view/animations.h"
#include "battle/view/models.h"
#include "common/clear.h"
#include "common/random.h"
#include "data/tables/enemy_behaviour.h"
#include "effects/battle_effects.h"
#include "party/worn.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

constexpr Vec3 kNoLight{99, 99, 99};

void fill_break_gauge(GameLib& app, int idx) {
    constexpr int kFull = 42, kUsual = 2, kSometimesFull = 521, kMore = 505;
    const bool full = srnd(app) % 100 < soubi_kouka_chk(app, idx, kSometimesFull);
    const int more = soubi_kouka_chk(app, idx, kMore);
    BtlBpAdd(app, idx, full ? kFull : more ? kUsual * more : kUsual);
}

void begin_turn_of_party(GameLib& app, int idx) {
    clear(app.selBtl, app.selBtlBk);
    app.btl_menu_move_time = app.btl_menu_move_time2 = 6;
    app.btl_kakuri_chk = BtlChrKakuriChk(app, idx);
    if (IsBtlPlayer(app, idx) && !app.btl_kakuri_chk) fill_break_gauge(app, idx);
    if (std::exchange(app.IsBtlSkillPosChange, false)) NowBtlJinkeiTypeSet(app);
}

/// Some enemies make the fallen count turns; every third turn an enemy may change its habits.
void begin_turn_of_enemy(GameLib& app, int idx) {
    const int number = idx - app.btl_ply_max;
    if (IsBtlEmyDeathCounterAdd(app.btl_emy_no[number])) {
        for (int other = app.btl_ply_max; other < app.btl_chr_max; ++other) {
            if (app.btl_chr_hp[other] < 1) ++app.btl_chr_death_turn[other - app.btl_ply_max];
        }
    }
    const int habits = GDAT::btl_emy_thk_tbl[app.btl_emy_thk[number]].target_row;
    if (app.btl_chr_turn[idx] % 3 == 0 && habits) choose_targeting(app, number);
}

void reset_turn(GameLib& app, int idx) {
    app.addBtlTotalDamageWaitMax = 3;
    app.btl_total_dam_roop_cnt = 1;
    app.isNonDamage = true;
    ++app.btl_all_trun;
    clear(app.btlTotalDamage, app.addBtlTotalDamageReqIdx, app.addBtlTotalDamageWait,
          app.two_active_flg, app.two_active_flg_renzoku, app.isGyousiWaitZero, app.isRareDrop,
          app.isChargeKouchokuZero, app.PetShoukanChk, app.doubleMagicFlg, app.isChargeAction,
          app.isDonIatuChk, app.paraDownVaule, app.jakutenKasokuValue, app.killKasokuValue,
          app.apShouhiKasoku, app.turn_critical_up_flg[idx], app.IsBtlBousouChk,
          app.IsBtlNotMahiKouka);
    if (!app.action_two_flg[idx]) clear(app.turnQuickSkillUseFlg, app.turnOneUseSkillFlg);
    app.btl_renkei_target = -1;
    app.btl_union_target.fill(-1);
}

/// Counts a turn and begins it.
void begin_new_turn(GameLib& app, int idx) {
    ++app.btl_chr_turn[idx];
    if (IsBtlChr(app, idx)) {
        begin_turn_of_party(app, idx);
    } else if (!app.isActOver) {
        begin_turn_of_enemy(app, idx);
    }
    reset_turn(app, idx);
}

void reset_battler_marks(GameLib& app) {
    clear(app.btl_req_reflect_wait, app.btl_chr_drain_damage, app.btl_req_wait_time,
          app.tuigeki_chk_flg, app.tuigeki_tag_keep, app.btl_kaihi_flg, app.btl_bkaihi_flg,
          app.isWeakAttack, app.btl_skill_hit_cnt_tbl, app.btl_kouka_mukou, app.BtlBousouIgnoreFlg,
          app.BtlKurayamiMissCnt, app.BtlMultiAttackTargetCnt, app.BtlDrainEfeDrawflg);
    for (int i = 0; i < kPartyBattlers; ++i)
        std::fill_n(app.renkei_atk_clr_flg[i].begin(), 3, false);
}

void reset_chain_of_hits(GameLib& app) {
    constexpr int kGoesOnAfter = 30;
    if (app.bcombo_ply_flg2) {
        app.BtlSkillActionDataSetFlg = false;
        app.btlCountTime = kGoesOnAfter;
        app.moji_time = kGoesOnAfter;
        return;
    }
    clear(app.dam_keep_tbl, app.over_kill_num, app.brakeChkEndDamIdx, app.skill_act_flg,
          app.skillCountDownDeathFlg, app.bcombo_num_idx, app.skl_combo_num_flg);
    if (app.btl_msg_log_time < 0) BtlMessageClear(app);
}

void reset_effect_marks(GameLib& app) {
    clear(app.poisonEfeReqFlg, app.noroiEfeReqFlg, app.mahiEfeReqFlg, app.rockEfeReqFlg,
          app.toushouEfeReqFlg, app.hirumiEfeReqFlg, app.fuuinEfeReqFlg, app.deathEfeReqFlg,
          app.deathEfeReqFlgShou, app.kasokuEfeReqFlg, app.chienEfeReqFlg, app.refEfeReqFlg,
          app.efe_req_wait_chk, app.item_drop_efe_req_flg, app.item_steal_efe_req_flg,
          app.efe_chk_cnt, app.mov_chk_cnt);
    app.btlRefEfeReqFlg = true;
    app.battle_efe_idx = -1;
    app.efePointLightPos = kNoLight;
    SHARED_DATA& shared = app.sys->shared_data;
    shared.effect_req_cnt = 0;
    shared.one_draw_efe_idx.fill(-1);
    BtlEffectWaitClear(app);
}

void reset_action(GameLib& app) {
    clear(app.btl_damage_point, app.selUse, app.damage_wait, app.reflect_cnt, app.reflect_cnt_keep,
          app.ref_dam_pt, app.btl_result_end_cnt, app.steal_msg, app.steal_msg_idx,
          app.steal_msg_draw_idx, app.steal_msg_flg, app.dam_req_num, app.btl_keep_sp,
          app.turuhasi_flg, app.kaiwa_flg, app.chr_hanten_reset_flg, app.nor_atk_heel_flg,
          app.kyouseiCounterCheckFlg, app.atk_tuigeki_flg, app.refEfeHealRanDamFlg,
          app.oneChkKoukaFlg, app.jakutenKouchokuFlg, app.countDownDeathFlg, app.non_act_flg,
          app.unableActFlg, app.atk_critical_flg, app.atk_hit_draw_flg, app.isActOverEnd,
          app.keep_atk_wait, app.healWaitOfs, app.btlCritiaclVibrationWait,
          app.tuigeki_tag_keep_idx, app.pasteCount, app.dcounter_chk_flg, app.hinshi_hit_flg,
          app.tap_key_select, app.konran_bousou_flg, app.nor_atk_all_flg,
          app.btl_act_end_kouka_chk);
    app.steal_item_no.fill(-1);
    app.realTimeChr00Hp = app.btl_chr_hp_write[0];
    app.BtlComSel = app.BtlComCur = -1;
    app.isBtlCommandMove = false;
}

void reset_skill_marks(GameLib& app) {
    clear(app.hitogataShoukanMissFlg, app.randamuFlg, app.MaeAtkChk, app.sennoFlg,
          app.isRandSkillAtari, app.hensinFlg, app.SkillHitNum, app.EmyDeathKasokuWait,
          app.isTapNearChrAreaReset, app.isTapNearEmyAreaReset, app.btl_shouhi_ep_keep,
          app.IsUseEnaziPowUp, app.ijyou_huyo_flg, app.atk_kaihi_cnt, app.atk_kaihi_flg,
          app.KyouseiChgFlg, app.StealHitFlg, app.RanHandouZeroFlg, app.isTaikiKasoku,
          app.eventSkillSetFlg, app.phaActEndRetFlg, app.kabetomoFlg, app.minnaFlg,
          app.use_skill_kill_flg, app.emy_maken_heel_damage, app.emy_maken_heel_damage_wait,
          app.emy_maken_kasoku_flg, app.turn_ap_heel_flg, app.kill_ep_heel_flg,
          app.isSkillActionMiss, app.soubi_ncounter_flg, app.soubi_mcounter_flg,
          app.soubi_hangeki_flg, app.soubi_attack_hangeki_flg, app.soubi_natk_kaihi_hangeki_flg);
    clear(app.BtlHitogataTaiseIgnore, app.BtlStatUpDeleteCount, app.BtlTurnIjouRankUpCount,
          app.BtlRanBsklUseFlg, app.specialSkillHitFlg, app.BtlWaitDownSkillUseFlg,
          app.BtlSoubiOverHealDamUpUse, app.BtlSkillHealWait, app.BtlTagBreakHitogataQuickFlg,
          app.BtlJinkeiUseTurnFlg, app.turn_stat_up_flg);
    app.kesso_repeat_item = -1;
}

}  // namespace

void BtlInitEveryTurn(GameLib& app) {
    const int actor = acting_battler(app);
    BtlAutoChangeChk(app);
    if (!app.chr_move_flg) BtlChrPositionReset(app);
    clear(app.ret_btl_pha_idx, app.moji_time, app.btl_moji_flg, app.other_flg, app.selBtl,
          app.selBtlBk, app.itemIdx, app.itemIdxSta, app.norAtkCount, app.btlWepChgReq,
          app.btlWepChgWait, app.lastDamageWait, app.selectSkillIdx, app.turnInitMsgFlg,
          app.isBtlDamageReq, app.btl_kakuri_chk);
    const bool goes_on = (app.btl_chr_flg[actor] & mark::prepared) || app.bcombo_ply_flg2;
    if (!goes_on) begin_new_turn(app, actor);

    BtlComboResetChk(app);
    BtlStatChgEfeReqFlgReset(app);
    app.keep_act_chr_idx = static_cast<std::int8_t>(actor);
    app.keepLivingChrValue = static_cast<std::int8_t>(BtlLivingCountGet(app, Living::members));
    reset_battler_marks(app);
    reset_chain_of_hits(app);
    reset_effect_marks(app);
    reset_action(app);
    reset_skill_marks(app);
}

}  // namespace seirinki
