#pragma once

// What a battle needs beyond the game's own records.

#include <vector>

#include "state/types.h"

namespace seirinki {

struct GameLib;

/// Copies for previews of the order, and what the party has learned.
struct BattleWork {
    /// Loads the battle model of the party member at a place of the line-up, or refreshes it when
    /// it is `loaded` already. Battles put it here when they are set up.
    void (*BtlPlyObjLoad)(GameLib& app, int position, bool loaded) = [](GameLib&, int, bool) {};

    Array<int16_t, 500> btl_tag_set_tbl_keep{};
    Array<int, 9> emySortTbl{};
    Array<int, 15> actQueTimeKeep{}, btlChrStatKeep{}, btl_chr_flg_copy{}, btl_chr_flg_copy_order{};
    Array<int, 15> btl_act_que_time_cnt_copy_order{};
    Array<int16_t, 15> addAglKeep{}, btl_act_que_tbl_copy_order{};
    Array<bool, 15> keep_action_two_flg{}, isChk{};
    Array<int8_t, 15, 60> keep_chr_stat_counter{}, keep_stat_chk_start_cnt{};
    Array<int8_t, 15, 60> keep_stat_chk_max_cnt{};
    Array<int, 6> get_skill_cnt{}, get_skill_max{}, get_jinkei_cnt{}, get_jinkei_max{};
    Array<int, 6> underAreaDrawPosY{}, underAreaDrawSetPos{};
    Array<std::vector<int>, 6> get_skill_list{}, get_jinkei_list{};
    Array<std::vector<bool>, 6> get_skill_lvup{};
    int btlAttackIdx = -1;
    Array<int, 100> btlAttackIdxBuff{};
};

}  // namespace seirinki
