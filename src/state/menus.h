#pragma once

// Menus and their cursors.

#include <string>
#include <vector>

#include "state/types.h"

namespace seirinki {

/// The cursor of every menu.
struct MenuCursors {
    int cptDrw = 0;
    int16_t msgFlg = 0;
    int selUse = 0;
    int selAsk = 0, selBtl = 0, selBtlBk = 0, selPha = 0, selView = 0;
    int16_t keepSkillIdx = 0;
    int msgIcon = 0;
    uint8_t hatakeResetTapCount = 0;
    int64_t keepGmeTime = 0;
    int map_scale = 0;
    int8_t selectWait = 0, escapePosChgTblIdx = 0, title_jump = 0;
    int16_t returnPadCursor = 0;
    bool titleDataLoadErr = false;
};

/// Item lists, the name window and what the player touches on the field.
struct ItemCursors {
    int itemIdx = 0, itemIdxSta = 0;
    bool itemIdxKeepFlag = false, menu_memo_jump = false;
    int8_t item_use_mode = 0;
    int8_t player_max = 0;
    int eve_chr_num = 0;
    int16_t air_ship_ofy = 0;
    int8_t air_ship_addy = 0;
    bool ply_atr_now_eve_set_flg = false;
    int8_t kaiwa_sel_flg = 0;
    int kaiwa_time = 0;
    int16_t kaiwa_time_add = 0;
    bool menuOpenFlg = false;
    int8_t show_chr = 0, quest_clear_num = 0;
    int8_t quest_clear_num2 = 0, hard_key_x = 0, hard_key_y = 0, hard_key_idx = 0;
    int16_t hard_key_now = 0, name_win_idx = 0, name_win_cod = 0;
    int16_t name_win_cod_old = 0;
    int next_clear_pos = 0;
    int16_t name_kao_set_flg = 0;
};

/// Lists of shops and menus, and the options being changed.
struct MenuLists {
    Array<std::string, 580> menu_one_page_data{};
    Array<int8_t, 9> area_emy_idx_tbl{};
    Array<std::string, 10> a_msg{};
    int8_t scr_unprotect_flg = 0;
    int scr_msg_user_x = 0, scr_msg_user_y = 0;
    int selOption = 0, selOptIdx = 0, selOptNum = 0;
    int8_t cock_half_wait = 0, cock_draw_alpha = 0;
    int8_t scr_tbox_msg_flg = 0;
};

}  // namespace seirinki
