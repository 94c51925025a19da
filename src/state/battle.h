#pragma once

// The battle as a whole.

#include <string>
#include <vector>

#include "state/types.h"

namespace seirinki {

/// Who fights, and the statistics of the enemies.
struct BattleSetUp {
    int k_skl_idx = 0, bh_item_list_max = 0;
    Array<int16_t, 139> bh_item_list{};
    Array<int8_t, 6> auto_brain_hosei_chk{};
    Array<std::string, 8> ply_name_tbl{};
    Array<int8_t, 6> sort_chr_tbl{};
    Array<int8_t, 9> sort_emy_tbl{};
    Array<int8_t, 6> btl_now_style_idx{};
    int16_t auto_save_hour = 0, auto_save_minutes = 0;
    Array<int8_t, 4, 2> map_item_max_keep_tbl{};
    Array<int8_t, 64> tbox_map_idx_tbl{};
    std::vector<std::vector<int>> monster_dat_tbl_stat;
    Array<int16_t, 9> btl_emy_lv{};
    Array<int, 9, 21> monster_dat_tbl{};
    Array<int, 21> monster_dat_tbl_uni{};
    Array<int16_t, 9> now_monster_group_tbl{};
    Array<int16_t, 9, 5> now_monster_group_keep_tbl{};
    Array<bool, 9> emySelSetChkTbl{};
};

/// The action being done.
struct ActionData {
    int8_t efe_wait_pha = 0, efe_wait_worp_muki = 0;
    int16_t efe_wait_worp_x = 0, efe_wait_worp_y = 0;
    Array<int, 4> efe_para_fix{};
    bool atk_hit_draw_flg = false;
    Array<int16_t, 4, 4> main_koudou_data{};
    bool isChargeAction = false;
    uint8_t actOverSetIdx = 0;
    bool isActOver = false, isActOverEnd = false;
};

/// Effect objects of the battle, and where a tap hits somebody.
struct BattleEffects {
    Array<int16_t, 81> image_ptn{};
    Array<std::vector<ObjectRef>, 3> enaWepEfePS;
    Array<bool, 3> isEnaWepEfeLoad{};
    Array<ObjectRef, 6> chargeAuraEfe{};
    Array<ObjectRef, 19> targetAreaEfe{}, targetAreaTrans{};
    Array<bool, 19> isTargetAreaEfeLoad{};
    Array<std::vector<ObjectRef>, 19> targetAreaEfePS;
    Array<float, 10> targetAreaEfeDefSizeX{}, targetAreaEfeDefSizeZ{};
    int16_t scr_btl_field = 0, keep_btl_field = 0, keepRandTblIdx = 0, previousBtlField = 0;
    int8_t keep_data_chk_start = 0;
    Array<int16_t, 6> keep_wep_tbl{}, keep_amr_tbl{}, keep_helm_tbl{}, keep_ace_tbl{};
    Array<int16_t, 6> keep_ace2_tbl{}, keep_ace3_tbl{};
    int btlChrTapAreaDataMax = 0;
    Array<Vec2, 24> btlChrTapPosData{};
    Array<int, 24> btlChrTapAreaData{};
    bool isTapNearChrAreaReset = false;
    int btlEmyTapAreaDataMax = 0;
    Array<Vec2, 18> btlEmyTapPosData{};
    Array<int, 18> btlEmyTapAreaData{};
    bool isTapNearEmyAreaReset = false;
};

/// The phase of the battle, and what it has brought so far.
struct BattlePhase {
    int btl_pha = 0, btlPhaEndChk = 0, ret_btl_pha_idx = 0;
    Array<int, 8> ret_btl_pha{};
    int btl_get_exp = 0, btl_get_gold = 0, btl_get_exp_bonus = 0, btl_get_gold_bonus = 0;
    int btlAction = 0, lastDamageWait = 0, selectSkillIdx = 0, moji_time = 0;
    Array<int8_t, 2> diesVaule{};
    int8_t atkCalcCount = 0;
    bool isRandSkillAtari = false;
    int64_t btl_damage_point = 0, all_damage_point = 0;
    int8_t mayose_btl_num = 0, mayose_btl_chk = 0, mayose_btl_chk_keep = 0;
    bool mayose_btl_flg = false, mayose_btl_retry_flg = false;
    int btl_total_dam_roop_cnt = 0;
    int64_t btl_total_dam_kakasi = 0, btlTotalDamage = 0;
    Array<int64_t, 500> addBtlTotalDamageReq{};
    int addBtlTotalDamageReqIdx = 0, addBtlTotalDamageWait = 0, addBtlTotalDamageWaitMax = 0;
    uint8_t tdamFadeTime = 0;
    int btl_max_over_kill = 0;
    bool hitogataShoukanMissFlg = false;
    Array<int, 100, 6> draw_2d_req_efe_tbl{};
    Array<int16_t, 36> steal_item_no{};
    int btl_get_skill_point = 0, btl_get_skill_point_bonus = 0;
    bool BtlSkillActionDataSetFlg = false;
};

/// Enemies, deaths, treasure and combos.
struct BattleCounters {
    int16_t btl_emy_max = 0;
    int Attack_Target = 0;
    int16_t btl_chr_death = 0, btl_ply_death = 0, btl_ply_kara_num = 0, btlChrAverageSpd = 0;
    int16_t other_flg = 0;
    Array<int16_t, 9> btl_emy_no{};
    int16_t battle_efe_idx = 0;
    Array<int16_t, 9> takara_spd{};
    Array<int16_t, 9, 9> takara_item_idx{}, takara_item_idx_kp{};
    Array<bool, 9> takara_non_kara_flg{};
    Array<bool, 9, 3> takara_non_kara_flg_kp{};
    Array<int, 15, 5> kp_btl_chr_flg3{};
    Array<int16_t, 6, 60> btl_get_skill{};
    bool isTakaraKarappo = false;
    int16_t takara_msg_skip_time = 0;
    uint8_t takara_win_anime_time = 0, takara_get_set_idx = 0;
    Array<int16_t, 54> takara_get_item_idx{};
    bool quest_gray_flg = false;
    int menu_chart_mode = -1;
    bool isBtlChartDraw = false, ChartDrawFlg = false;
    int16_t speak_tbl_idx = 0, btl_all_trun = 0, skl_combo_num = 0, skl_combo_draw_num = 0;
    int16_t skl_combo_draw_num_sub = 0, act_chr_idx = 0, dam_req_idx_max = 0;
    int16_t dam_req_idx_max_kp = 0, tag_set_idx_max = 0, tag_set_idx_max_kp = 0;
    int16_t skl_combo_draw_num_max = 0;
};

/// Enemy placement, level-ups and damage figures.
struct BattleRounds {
    Array<int16_t, 9> mon_set_area_tbl{};
    Array<int16_t, 9, 5> kp_mon_set_area_tbl{};
    int16_t brakeChkEndDamIdx = 0;
    int8_t keep_atk_wait = 0;
    int healWaitOfs = 0;
    int8_t keep_act_chr_idx = 0, keepLivingChrValue = 0, btlWepChgReq = 0, btlWepChgWait = 0;
    bool hensinFlg = false;
    int16_t norAtkCount = 0, btlCountTime = 0, btl_result_end_cnt = 0;
    Array<bool, 3> isBtlNorAtkChk{};
    bool btlNonPositionResetFlg = false;
    int16_t startBtlCountTime = 0, btldeathTime = 0;
    int8_t result_wait = 0, forward_cnt = 0;
    Array<int8_t, 6> lvup_wait{};
    Array<int, 4, 6> lvup_cnt{};
    Array<int8_t, 4, 6> lvup_ani{};
    Array<int8_t, 6, 17> role_lvup_cnt{};
    Array<int8_t, 9, 40> btl_emy_ev_cnt{};
    Array<int8_t, 500, 9, 3> btl_dam_moji{};
    Array<int16_t, 15> count_atk_chr{}, count_atk_skl{};
    Array<int8_t, 15> active_taiki{};
    Array<bool, 15> hajaUseFlg{};
    int16_t get_item_cnt = 0, get_jinkei_cnt = 0;
    int8_t keepKijyunAria = 0;
    Array<int, 18> selAreaPtnID{};
    int8_t area_check = 0, com_set_area_check = 0;
    int16_t emyThinkNo = 0;
    int8_t emyThinkChr = 0;
    int16_t result_phase = 0;
    bool result_end_flg = false;
    Array<int8_t, 15> dam_draw_position{};
    int8_t reflect_cnt = 0, reflect_cnt_keep = 0;
    int16_t efe_chk_cnt = 0, mov_chk_cnt = 0;
    int8_t get_exp_late = 0, get_gold_late = 0, get_exp_late2 = 0, get_gold_late2 = 0;
    Array<int8_t, 9> btl_emy_atk_tag{};
    int16_t damage_wait = 0;
    int8_t keep_bgm_no = 0, keep_bgm_wait = 0;
    Array<int16_t, 6> keep_chr_narabi{};
    Array<int8_t, 6> keep_chr_tairetu{};
    int8_t bcombo_num_idx = 0;
    int all_hit_count = 0;
    int8_t takara_num = 0, pasteCount = 0, btl_menu_move_time = 0, btl_menu_move_time2 = 0;
    int8_t sensei_msg_wait = 0, btl_emy_death_cnt = 0;
    int16_t renzoku_koudou_cnt = 0;
    int doubleMagicIdx = 0;
    int16_t doubleMagicTargetIdx = 0;
    Array<bool, 8> isHitogataShoukan{};
    bool renzokuKoudouDeathFlg = false, renzokuKoudouFlg = false, konran_bousou_flg = false;
    bool nor_atk_all_flg = false;
    Array<bool, 3> exp_up_item_use{}, gold_up_item_use{};
    bool dcounter_chk_flg = false;
    Array<bool, 15> tuigeki_chk_flg{};
    bool btl_sp_up_flg = false, btl_gold_up_flg = false, btl_exp_up_flg = false;
    bool skl_combo_num_flg = false;
    Array<bool, 9, 7> steal_end_chk{};
};

/// What happened in this battle or this turn.
struct BattleEvents {
    bool isGyousiWaitZero = false, isRareDrop = false, isMigawariUse = false;
    bool attack_hit_flg = false, sennoFlg = false, poisonEfeReqFlg = false, noroiEfeReqFlg = false;
    bool mahiEfeReqFlg = false, rockEfeReqFlg = false, toushouEfeReqFlg = false;
    bool hirumiEfeReqFlg = false, fuuinEfeReqFlg = false, deathEfeReqFlg = false;
    bool deathEfeReqFlgShou = false, kasokuEfeReqFlg = false, chienEfeReqFlg = false;
    bool btlRefEfeReqFlg = false, refEfeReqFlg = false, refEfeHealRanDamFlg = false;
    bool isChargeKouchokuZero = false, btlWinFlg = false;
    Array<bool, 9, 40> btl_emy_ev_chk{};
    bool normalBtlMode = false, draw_dam_num_chk = false, draw_dam_draw_taiki_chk = false;
    bool battle_flg = false, btl_auto_flg = false, btl_auto_flg_keep = false;
    bool battle_end_flg = false, isBtlKyouseiEnd = false, skillCountDownDeathFlg = false;
    bool btl_drop_kakutei_flg = false, chr_move_flg = false, btl_ranaway_flg = false;
    bool result_start_flg = false, kaiwa_flg = false, emyMagicCircleUse = false;
    bool oneChkKoukaFlg = false, jakutenKouchokuFlg = false, countDownDeathFlg = false;
    bool non_act_flg = false, unableActFlg = false, sensei_flg = false, fuiuchi_flg = false;
    bool chr_hanten_reset_flg = false, hinshi_hit_flg = false;
    Array<bool, 15> action_two_flg{}, chr_act_two_chk_flg{};
    bool nor_atk_heel_flg = false, kyouseiCounterCheckFlg = false, btl_damage_flg = false;
    bool kuisibariWriteFlg = false, kuisibariFlg = false;
    Array<bool, 15> dam_bar_write_flg{};
    bool btl_result_flg = false, isActOderMode = false, act_chr_flg = false;
    bool bcombo_ply_flg2 = false, doubleMagicFlg = false, repeat_flg = false, zenmetu_flg = false;
    bool atk_critical_flg = false, item_drop_efe_req_flg = false, item_steal_efe_req_flg = false;
};

/// The command being chosen.
struct CommandChoice {
    Array<int8_t, 9> tag_lock_idx{};
    Array<std::string, 36> steal_msg{};
    Array<int16_t, 36> steal_wep_set_idx{}, steal_amr_set_idx{};
    int8_t steal_msg_idx = 0, steal_msg_draw_idx = 0;
    bool steal_msg_flg = false;
    int8_t btl_retry_flg = 0, btl_mayose_next_btl_flg = 0;
    int16_t btl_jinkei_type = 0, command_ini_wait_time = 0;
    int btlStatusChkPha = 0;
    bool statMsgClearFlg = false, turnInitMsgFlg = false, isBtlDamageReq = false;
    int btl_moji_flg = 0, btl_com_dat = 0, btl_short_cut_num = 0, btl_short_cut_num_keep = 0;
    int btl_chr_lv_ave = 0;
    int16_t btl_emy_max_lv = 0;
    uint8_t btlCritiaclVibrationWait = 0;
};

}  // namespace seirinki
