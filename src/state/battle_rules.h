#pragma once

// Temporary rules of a battle.

#include "state/types.h"

namespace seirinki {

/// Bonuses and special rules that skills and equipment have switched on.
struct SkillRules {
    Array<int, 15> btl_skill_use_cnt_tbl{}, btl_skill_use_powup{};
    Array<int, 15> btl_skill_hit_powup{};
    Array<int, 6, 7> chrUseZokuTbl{}, chrUseZokuLimitTbl{};
    Array<int, 6> chrUseZokuNum{};
    Array<int8_t, 15> btl_ply_enazi{};
    Array<int16_t, 15> btl_poison_set_chr{};
    bool soubi_first_turn_act_two_flg = false;
    Array<bool, 15> turn_critical_up_flg{};
    bool EmySizeChk = false, TwoRankFlg = false;
    Array<int, 15> AtkPerUpValue{};
};

}  // namespace seirinki
