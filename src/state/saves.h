#pragma once

// The data in saves, and the state of saving and loading.

#include <string>

#include "state/types.h"

namespace seirinki {

/// The system record: the options and everything else that all save slots share.
struct SystemRecord {
    Array<int8_t, 356> sys_save{};
    uint8_t mini_map_draw_time = 0;
};

/// The list of save slots, and the warp that places the party after a load.
struct SaveWork {
    int8_t continue_flg = 0, worpFlg = 0;
    int worpPosX = 0, worpPosY = 0;
    int8_t worpMuki = 0;
    int worpMap = 0;
    int8_t worpWalk = 0, map_worp_cnt = 0;
    Array<int8_t, 102, 15> map_worp{};
    int8_t help_idx = 0;
    Array<int16_t, 100, 136> sav_tmp_dat{};
    Array<std::string, 100, 8> sav_tmp_dat_name{};
    /// 1 = a save for the completed story has to be made, 2 = it has been made.
    int8_t clr_save_flg = 0;
};

/// Everything that a save slot stores. `state/save_layout.h` names the elements.
struct SavedGame {
    Array<int16_t, 11000> scr_hensu{};
    Array<int8_t, 7000> scr_flg{};
};

/// Copies of `scr_hensu` and `scr_flg`, and the script that is running. `mem_hensu` and `mem_flg`
/// hold the state of the last save or load. The copies with `_btl` hold the state before a battle.
struct SaveAreas {
    Array<int8_t, 280000> scr_data{};
    Array<int, 200> scr_label{};
    Array<int16_t, 11000> mem_hensu{};
    Array<int8_t, 7000> mem_flg{};
    bool game_load_tap = false, map_bgm_req_flg = false;
    Array<int, 3> btlGameOverHintIdx{};
    Array<int16_t, 11000> mem_hensu_btl{};
    Array<int8_t, 7000> mem_flg_btl{};
    int16_t mem_scr_btl_field = 0;
    int mem_news_btl = 0;  ///< number of story notices that were waiting before the battle
    uint8_t game_load_flg = 0;
};

}  // namespace seirinki
