#pragma once

// Shops, crafting, draws and the roulette.

#include <string>

#include "state/types.h"

namespace seirinki {

/// The premium purse, crafting, and what treasure boxes gave.
struct Crafting {
    int16_t kakin_jump_flg = 0;
    int8_t review_flg = 0;
    float bk_layer_zoom = 0;
    uint8_t kakin_shop_flg = 0, game_load_flg = 0;
    int def_chr_obj_num = 0;
    float time_f = 0;
    Array<int, 6, 2> eat_keep_data{};
    int eat_keep_max = 0;
    Array<int, 6, 2> que_keep_data{};
    int que_keep_max = 0;
    int8_t max_use_mode = 0;
    int16_t key_pad_chg_draw = 0, pad_chg_wait = 0;
    int data_FlgHalfDrawAlphaObj = 0, data_FlgHalfDrawAlphaWork = 0, data_FlgHalfDrawAlphaAdd = 0;
    int data_FlgHalfDrawAlphaWait = 0;
    bool rollMoveFlg = false;
    int16_t scr_msg_sel_wait = 0, custom_base_lv = 0, custom_add_lv = 0;
    int custom_add_exp = 0, custom_sub_exp = 0, custom_base_exp = 0;
    int8_t shop_sell_type = 0;
    Array<int16_t, 2> slot_param_mode{}, slot_param_lv{};
    int16_t tbox_wep_idx = 0, tbox_amr_idx = 0;
    Array<int16_t, 20> kakin_hensu{}, roulette_hensu{};
    Array<int16_t, 15> tbox_wep_param{}, tbox_amr_param{};
};

/// The crafting draw, tickets, loading and the title picture.
struct Draws {
    bool emy_heni_flg = false, emy_taru_iwa_flg = false;
    Array<int, 3> efe_pos{}, efe_ofs_pos{};
    Array<int, 2> zoom_ofs{};
    Array<float, 2> zoom_ofsF{};
    uint8_t mst_no_keep_tbl_idx = 0;
    Array<int16_t, 4> mst_no_keep_tbl{};
    int menu_pos_add_x = 0, menu_pos_spd_x = 0;
    uint8_t now_loading_type = 0, soft_key_ret_hide = 0;
    int8_t bup_all_clr_flg = 0, bup_update_flg = 0, msg_locate_flg = 0;
    int msg_locate_line = 0, msg_locate_old_y = 0;
    uint8_t zukan_jump_flg = 0, encount_off_mode = 0;
    int8_t max_use_flg = 0;
    uint8_t kakin_gatya_flg = 0, kakin_gatya_level = 0;
    int gatya_mode = 0, gatya_count = 0, gatya_point = 0, gatya_effect_count = 0;
    int gatya_effect_wait = 0;
    Array<int16_t, 580> gatya_reslut_list{};
    int16_t gatya_reslut_list_max = 0, gatya_rare = 0;
    Array<int8_t, 20> ticket_hensu{};
    uint8_t gatya_event_flg = 0;
    bool kakin_img_read = false, sys_img_read = false, zukanMonDrawFlg = false;
    bool zukanMonDrawPauseFlg = false;
    uint8_t kazuSmallSize = 0;
    bool tapStartFlg = false;
    int16_t titleAnimTime = 0;
    ObjectRef titleLogoObj{}, bup10Obj{}, titleLogoMat{};
    int16_t btl_ad_cnt = 0;
    int8_t mini_map_draw_wait = 0;
    std::string download_text, download_file_name;
};

/// What is left in the four draw boxes.
struct DrawBoxes {
    int8_t tbox_scr_msg_up_flg = 0;
    bool menu_open_flg = false;
    uint8_t menu_open_anime = 0;
    bool gmenu_open_flg = false;
    uint8_t gmenu_open_anime = 0, tansakuNameAnime = 0;
    Array<float, 5> gatya_box_per_tbl{};
};

/// The roulette.
struct Roulette {
    int ActiveWinNo = 0, ActiveWinCnt = 0, RouletteNowNo = 0, RouletteCount = 0, RouletteIndex = 0;
    int RouletteGetItemPos = 0, RouletteGetItemId = 0, RouletteGetItemNum = 0;
    int RouletteblinkTime = 0;
    bool RouletteBlinkFlg = false, RouletteMoveStartFlg = false, RouletteCountUp = false;
    bool RouletteSkipFlg = false, PushRouletteButtonFlg = false, PlayRoulette = false;
    bool GetItemMaxChk = false, MoveRouletteFlg = false, RouletteDayResetFlg = false;
    bool ActiveWinFlg = false;
    int RouletteArrowRot = 0, RouletteArrowRotAdd = 0, RouletteArrowIdxKeep = 0;
};

}  // namespace seirinki
