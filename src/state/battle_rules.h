#pragma once

// Special rules of a battle.

#include "state/types.h"

namespace seirinki {

/// Enemies that grow, and rules of special battles.
struct EnemyScaling {
    Array<int, 9> BtlEmySclPar{};
    bool MaeAtkChk = false, EmySizeChk = false, PetShoukanChk = false;
    int SkillHitNum = 0;
    bool SkillTeuUseFirst = false;
    int KabauTargetCnt = 0;
    bool present_int_flg = false;
    int AglPerUpCnt = 0;
    bool randamuFlg = false, TwoRankFlg = false;
    int rireki_draw_on = 0, rireki_draw_cnt = 0;
    bool qualityLevelSetFlg = false;
    int scr_msg_skip_disp_flg = 0, scr_msg_skip_disp_wait = 0, scr_msg_skip_key_wait = 0;
    int FirstTurnValue = 0;
    bool ply3KaihiFlg = false;
    Array<int, 6> AvengeParUp{};
    Array<int, 15> AtkPerUpValue{};
    bool pskl_dinner_use_chk = false;
    Array<int, 3> dayQuestOrders{};
    int EmyDeathKasokuWait = 0, ResultSkillWinMove = 0, ResultDropWinMove = 0;
    int16_t btl_hitogataPrincess_tag_tbl = 0;
    int styleIdx = 0;
    bool shousaiDrawFlg = false, scr_win_msg_flg = false;
    Array<int8_t, 229> gchr_rot_add_cnt{};
    Array<int8_t, 229> gchr_furu_idx{}, gchr_furu_cnt{}, gchr_furu_wait{}, gchr_furu_wait_cnt{};
    Array<int8_t, 229> gchr_furu_muki{};
};

/// Rules that skills and equipment switch on.
struct SkillRules {
    bool use_skill_kill_flg = false, tag_emy_mahi_flg = false, isJinraiUse = false;
    int64_t emy_maken_heel_damage = 0;
    int emy_maken_heel_damage_wait = 0;
    bool emy_maken_kasoku_flg = false, turn_ap_heel_flg = false, kill_ep_heel_flg = false;
    bool isSkillActionMiss = false;
    Array<bool, 5> turn_stat_up_flg{};
    int MonDhiaParaUp = 0, btl_shouhi_ep_keep = 0;
    Array<int, 15> btl_skill_hit_cnt_tbl{}, btl_skill_use_cnt_tbl{}, btl_skill_use_powup{};
    Array<int, 15> btl_skill_hit_powup{};
    Array<int, 6, 7> chrUseZokuTbl{}, chrUseZokuLimitTbl{};
    Array<int, 6> chrUseZokuNum{};
    bool IsUseEnaziPowUp = false;
    Array<int8_t, 15> btl_ply_enazi{};
    int btl_keep_enazi = 0;
    bool ijyou_huyo_flg = false;
    Array<int16_t, 15> btl_poison_set_chr{};
    bool getDamagePoisonFlg = false, soubi_first_turn_act_two_flg = false;
    bool soubi_ncounter_flg = false, soubi_mcounter_flg = false, soubi_hangeki_flg = false;
    bool soubi_attack_hangeki_flg = false, soubi_natk_kaihi_hangeki_flg = false;
    bool soubi_dam_mukou_hangeki_flg = false;
    Array<bool, 15> turn_critical_up_flg{};
    int atk_kaihi_cnt = 0;
    bool atk_kaihi_flg = false, first_turn_shadow_flg = false;
    Array<bool, 15> isWeakAttack{}, btl_kouka_mukou{};
    bool turnQuickSkillUseFlg = false;
    Array<bool, 6> chrAmrBuruwakuFlg{};
    bool KyouseiChgFlg = false, StealHitFlg = false;
};

}  // namespace seirinki
