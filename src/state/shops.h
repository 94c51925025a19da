#pragma once

// Shops, crafting, draws and the roulette.

#include <string>

#include "state/types.h"

namespace seirinki {

/// The premium purse, crafting, and what treasure boxes gave.
struct Crafting {
    float bk_layer_zoom = 0;
    uint8_t kakin_shop_flg = 0, game_load_flg = 0;
    Array<int, 6, 2> eat_keep_data{};
    int eat_keep_max = 0;
    int16_t key_pad_chg_draw = 0, pad_chg_wait = 0;
    int data_FlgHalfDrawAlphaObj = 0, data_FlgHalfDrawAlphaWork = 0, data_FlgHalfDrawAlphaAdd = 0;
    int data_FlgHalfDrawAlphaWait = 0;
    int16_t scr_msg_sel_wait = 0;
    int16_t tbox_wep_idx = 0, tbox_amr_idx = 0;
    Array<int16_t, 20> kakin_hensu{}, roulette_hensu{};
    Array<int16_t, 15> tbox_wep_param{}, tbox_amr_param{};
};

/// The crafting draw, tickets, loading and the title picture.
struct Draws {
    bool emy_heni_flg = false;
    Array<int, 3> efe_pos{};
    uint8_t now_loading_type = 0;
    int8_t bup_all_clr_flg = 0, bup_update_flg = 0, msg_locate_flg = 0;
    int msg_locate_line = 0, msg_locate_old_y = 0;
    int16_t gatya_rare = 0;
    uint8_t kazuSmallSize = 0;
    bool tapStartFlg = false;
    int16_t titleAnimTime = 0;
    int8_t mini_map_draw_wait = 0;
    std::string download_text, download_file_name;
};

/// What is left in the four draw boxes.
struct DrawBoxes {
    bool menu_open_flg = false;
    uint8_t menu_open_anime = 0;
};

/// The roulette.
struct Roulette {
    bool RouletteDayResetFlg = false;
};

}  // namespace seirinki
