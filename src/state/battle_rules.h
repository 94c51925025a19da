#pragma once

// Special rules of a battle.

#include "state/types.h"

namespace seirinki {

/// Enemies that grow, and rules of special battles.
struct EnemyScaling {
    bool EmySizeChk = false;
    bool TwoRankFlg = false;
    bool qualityLevelSetFlg = false;
    int scr_msg_skip_disp_flg = 0, scr_msg_skip_disp_wait = 0, scr_msg_skip_key_wait = 0;
    Array<int, 15> AtkPerUpValue{};
    int ResultSkillWinMove = 0, ResultDropWinMove = 0;
    int styleIdx = 0;
    Array<int8_t, 229> gchr_rot_add_cnt{};
    Array<int8_t, 229> gchr_furu_idx{}, gchr_furu_cnt{}, gchr_furu_wait{}, gchr_furu_wait_cnt{};
    Array<int8_t, 229> gchr_furu_muki{};
};

/// Rules that skills and equipment switch on.
struct SkillRules {
    Array<int, 15> btl_skill_use_cnt_tbl{}, btl_skill_use_powup{};
    Array<int, 15> btl_skill_hit_powup{};
    Array<int, 6, 7> chrUseZokuTbl{}, chrUseZokuLimitTbl{};
    Array<int, 6> chrUseZokuNum{};
    Array<int8_t, 15> btl_ply_enazi{};
    Array<int16_t, 15> btl_poison_set_chr{};
    bool soubi_first_turn_act_two_flg = false;
    Array<bool, 15> turn_critical_up_flg{};
};

}  // namespace seirinki
