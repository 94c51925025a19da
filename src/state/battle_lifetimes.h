#pragma once

// The state of a battle, grouped by how long it lasts. Each struct is reset to the defaults below
// when its period begins, for example by `reset_state<OneTurn>(app)`. Values that have to last longer
// belong in battle.h.

#include <string>
#include <vector>

#include "state/types.h"

namespace seirinki {

/// State that lasts for one action: from the moment a battler may act until the next battler may
/// act.
struct OneAction {
    bool isBtlCommandMove = false;
    bool isRandSkillAtari = false;
    bool konran_bousou_flg = false, nor_atk_all_flg = false;
    bool poisonEfeReqFlg = false;
    bool mahiEfeReqFlg = false;
    bool toushouEfeReqFlg = false, hirumiEfeReqFlg = false;
    bool deathEfeReqFlg = false, kasokuEfeReqFlg = false;
    bool chienEfeReqFlg = false;
    bool kaiwa_flg = false, oneChkKoukaFlg = false;
    bool countDownDeathFlg = false, non_act_flg = false;
    bool unableActFlg = false, chr_hanten_reset_flg = false, hinshi_hit_flg = false;
    bool nor_atk_heel_flg = false, atk_critical_flg = false;
    bool steal_msg_flg = false;
    bool turnInitMsgFlg = false, isBtlDamageReq = false, BtlSoubiOverHealDamUpUse = false;
    bool RanHandouZeroFlg = false, BtlHitogataTaiseIgnore = false, BtlRanBsklUseFlg = false;
    bool BtlTagBreakHitogataQuickFlg = false;
    bool BtlWaitDownSkillUseFlg = false, BtlJinkeiUseTurnFlg = false, btl_kakuri_chk = false;
    bool MaeAtkChk = false, use_skill_kill_flg = false;
    bool kill_ep_heel_flg = false;
    bool isSkillActionMiss = false, ijyou_huyo_flg = false;
    bool soubi_ncounter_flg = false, soubi_mcounter_flg = false, soubi_hangeki_flg = false;
    bool soubi_attack_hangeki_flg = false, soubi_natk_kaihi_hangeki_flg = false;
    bool soubi_dam_mukou_hangeki_flg = false;
    bool atk_kaihi_flg = false, StealHitFlg = false, isTaikiKasoku = false;
    bool tap_key_select = false, turuhasi_flg = false;
    bool target_tapped = false;  ///< the player tapped an enemy while the command menu was open
    bool eventSkillSetFlg = false, phaActEndRetFlg = false;
    bool efe_req_wait_chk = false;
    int8_t keep_atk_wait = 0, reflect_cnt = 0;
    int8_t reflect_cnt_keep = 0, pasteCount = 0, steal_msg_idx = 0, steal_msg_draw_idx = 0;
    int8_t tuigeki_tag_keep_idx = 0;
    uint8_t btlCritiaclVibrationWait = 0;
    int16_t other_flg = 0, battle_efe_idx = -1, norAtkCount = 0, btl_result_end_cnt = 0;
    int16_t efe_chk_cnt = 0, mov_chk_cnt = 0;
    int ret_btl_pha_idx = 0, lastDamageWait = 0, selectSkillIdx = 0, moji_time = 0, healWaitOfs = 0;
    int btl_moji_flg = 0, BtlStatUpDeleteCount = 0;
    int BtlTurnIjouRankUpCount = 0, BtlComSel = -1, BtlComCur = -1;
    int SkillHitNum = 0;
    int btl_shouhi_ep_keep = 0, atk_kaihi_cnt = 0, btl_keep_sp = 0;
    int64_t btl_damage_point = 0;
    Array<bool, 15> BtlBousouIgnoreFlg{}, BtlDrainEfeDrawflg{}, isWeakAttack{};
    Array<bool, 15> btl_kouka_mukou{}, btl_kaihi_flg{}, btl_bkaihi_flg{};
    Array<bool, 5> turn_stat_up_flg{};
    Array<int, 15> BtlKurayamiMissCnt{}, BtlMultiAttackTargetCnt{}, btl_skill_hit_cnt_tbl{};
    Array<int16_t, 15> tuigeki_tag_keep{}, btl_req_wait_time{};
    Array<int64_t, 15> btl_chr_drain_damage{};
    Array<std::string, 36> steal_msg{};
};

/// State that lasts for one turn. If a battler acts twice in its turn, the state isn't reset
/// between the two actions.
struct OneTurn {
    bool isRareDrop = false;
    bool doubleMagicFlg = false, IsBtlBousouChk = false;
    bool IsBtlNotMahiKouka = false, PetShoukanChk = false, isNonDamage = true;
    bool two_active_flg = false, two_active_flg_renzoku = false;
    bool first_turn_shadow_flg = false, natk_skill_tuigeki_flg = false;
    int16_t paraDownVaule = 0, jakutenKasokuValue = 0, killKasokuValue = 0, apShouhiKasoku = 0;
    int btl_total_dam_roop_cnt = 1, addBtlTotalDamageReqIdx = 0, addBtlTotalDamageWait = 0;
    int addBtlTotalDamageWaitMax = 3, btl_renkei_target = -1;
    int64_t btlTotalDamage = 0;
    Array<int, 2> btl_union_target{-1, -1};
};

/// State that lasts for one battle. It is reset for each battle of a chain, and when a battle is
/// retried.
struct OneBattle {
    bool isActOver = false, isTakaraKarappo = false, isBtlChartDraw = false;
    bool has_shown_tutorial = false;
    bool btlNonPositionResetFlg = false, isMigawariUse = false, isBtlKyouseiEnd = false;
    bool renzokuKoudouFlg = false, renzokuKoudouDeathFlg = false;
    bool attack_hit_flg = false, btlWinFlg = false, draw_dam_num_chk = false;
    bool draw_dam_draw_taiki_chk = false, battle_end_flg = false, chr_move_flg = false;
    bool btl_ranaway_flg = false, result_start_flg = false;
    bool kuisibariWriteFlg = false, kuisibariFlg = false;
    bool btl_result_flg = false, act_chr_flg = false, bcombo_ply_flg2 = false, repeat_flg = false;
    bool zenmetu_flg = false;
    bool isBtlTurnIjouRankUp = false, BtlLinkReraysFlg = false, BtlInitKoukaDamFlg = false;
    bool SupportEscapeFlg = false, IsBtlSkillPosChange = false;
    bool tag_emy_mahi_flg = false;
    bool turnQuickSkillUseFlg = false, isOuenMode = false;
    bool isTuigekiKasokuSet = false, skl_effect_on = false, isActTwoCancel = false;
    bool battle_kyousei_end_flg = false;
    bool isJakutenTuigeki = false, isJakutenTuigekiAll = false;
    bool isJakutenTuigekiEnd = false, isJakutenTuigekiDamDown = false, two_active_end_flg = false;
    bool isNorAtkTuigeki = false, daishouFastTurnFlg = false;
    int8_t result_wait = 0, com_set_area_check = -1;
    int8_t sensei_msg_wait = 0;
    int8_t ambient_light_chg_tim = 0, commandWait = 0, emy_iwa_num = 0, emy_takara_num = 0;
    int8_t emy_metal_num = 0;
    uint8_t actOverSetIdx = 0, tdamFadeTime = 0, takara_win_anime_time = 0, ply_model_load_idx = 0;
    int16_t btl_emy_max = 0, btl_chr_death = 0, btlChrAverageSpd = 1, takara_msg_skip_time = 0;
    int16_t btl_all_trun = 0, dam_req_idx_max = 0, tag_set_idx_max = 0, skl_combo_draw_num_max = 0;
    int16_t btlCountTime = 0, btldeathTime = 0, renzoku_koudou_cnt = 0;
    int16_t command_ini_wait_time = 8, btl_emy_max_lv = 0;
    int16_t btl_emy_all_max = 0, btl_chr_max = 0, btl_act_chr_idx = -1, use_item_num = -1;
    int btlChrTapAreaDataMax = 0, btlEmyTapAreaDataMax = 0, btl_pha = 0;
    int Attack_Target = 0, btl_com_dat = 0, btl_chr_lv_ave = 0;
    int Atk_Hit_Up_Num = 0, BtlOverKillHealWait = 0;
    int btlRareDropUpNum = 0, TurnActChrIdx = -1, SyousaiSel = 0;
    int item_chk_cnt = 1, com_set_selUse = -1;
    int64_t btl_total_dam_kakasi = 0;
    bool was_waiting_for_command = false;  ///< the battle waited for a command in the last frame
    int buffered_direction_frames = 0;     ///< frames until `buffered_directions` is cleared
    std::vector<int64_t>
        buffered_directions;  ///< directions pressed before the command menu opened
    Array<ObjectRef, 4> shortTimeDrawObject{};
    Array<bool, 15, 5> BtlIjyouNotTaiseiFlg{};
    Array<bool, 9, 40> btl_emy_ev_chk{};
    Array<bool, 9, 7> steal_end_chk{};
    Array<bool, 9> takara_non_kara_flg{};
    Array<int, 2> ComboNumData{};
    Array<int, 6> AvengeParUp{};
    Array<int, 9, 21> monster_dat_tbl{};
    Array<int16_t, 30, 4> keep_act_order_tbl{};
    Array<int16_t, 30> btl_act_order_tbl{};
    Array<int16_t, 4, 4> main_koudou_data{};
    Array<int16_t, 500> btl_tag_set_tbl = filled<Array<int16_t, 500>>(-1);
    Array<int16_t, 54> takara_get_item_idx = filled<Array<int16_t, 54>>(-1);
    Array<int16_t, 9> takara_spd{}, btl_emy_have_skill_max{};
    Array<int16_t, 125> konranMpData{};  ///< EP that each skill costs a confused member
    Array<int64_t, 2> TDamageNumData{};
    Array<int64_t, 500> req_dam_tbl_num{};
    Array<int8_t, 9, 40> btl_emy_ev_cnt{};
    Array<int8_t, 9> btl_emy_atk_tag = filled<Array<int8_t, 9>>(-1);
    Array<int8_t, 9> tag_lock_idx = filled<Array<int8_t, 9>>(-1), btl_emy_skl_tbl_no{};
    Array<int8_t, 9> skill_fore_use_flg{}, skill_two_use_flg{}, btl_chr_death_turn{};
    Array<std::string, 9> btl_emy_name{};
};

/// State shared by all battles of a chain: rewards add up, and party members keep their condition.
struct BattleChain {
    bool btl_sp_up_flg = false, btl_exp_up_flg = false, btl_gold_up_flg = false;
    bool ForwardSoubiFlg = false, mp_rereize_flg = false;
    int16_t btl_ply_death = 0, get_item_cnt = 0, btl_ply_max = 0;
    int btl_get_exp = 0, btl_get_gold = 0, btl_get_exp_bonus = 0, btl_get_gold_bonus = 0;
    int btl_get_skill_point = 0, btl_get_skill_point_bonus = 0;
    int btl_shouhi_agp_num = 0;
    Array<bool, 3> exp_up_item_use{}, gold_up_item_use{};
    Array<bool, 8> isHitogataShoukan{};
    Array<int, 4, 6> lvup_cnt{};
    Array<int8_t, 6, 17> role_lvup_cnt{};
    Array<int8_t, 6> btl_now_style_idx{}, lvup_wait{}, btl_ply_zoku{};
    Array<int8_t, 6> btlKillEmyValue{};
};

}  // namespace seirinki
