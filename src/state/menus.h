#pragma once

// Menus and their cursors.

#include <string>
#include <vector>

#include "state/types.h"

namespace seirinki {

/// Bits of `cptDrw`: what is drawn on top of the map in this frame.
enum DrawRequest : int {
    kDrawWindow = 0x8,
    kDrawPortraits = 0x200,
    kDrawText = 0x400,
    kNoTint = 0x1000,
    kScreenOverWindow = 0x40000,  ///< a screen covers the message window
    kWindowHiddenMask = kScreenOverWindow | 0x1400000,
};

/// Cursors and selections of the menus.
struct MenuCursors {
    int cptDrw = 0;
    int16_t msgFlg = 0;
    int selUse = 0;
    int selAsk = 0, selBtl = 0, selBtlBk = 0, selPha = 0, selView = 0;
    int16_t keepSkillIdx = 0;
    int msgIcon = 0;
    uint8_t hatakeResetTapCount = 0;
    int64_t keepGmeTime = 0;
    int8_t selectWait = 0, escapePosChgTblIdx = 0, title_jump = 0;
    int16_t returnPadCursor = 0;
    bool titleDataLoadErr = false;
    bool menu_open_flg = false;
    uint8_t menu_open_anime = 0;
    int menu_left_at = -1000;  ///< value of `sysTim` when the player last left a menu
    int styleIdx = 0;
    int8_t back_fade_flg = 0;
};

/// The selected position in item lists, the character that a menu shows, and the cursor of older
/// menus.
struct ItemCursors {
    int itemIdx = 0, itemIdxSta = 0;
    bool itemIdxKeepFlag = false, menu_memo_jump = false;
    int8_t item_use_mode = 0;
    int8_t show_chr = 0, quest_clear_num = 0;
    int8_t quest_clear_num2 = 0, hard_key_x = 0, hard_key_y = 0, hard_key_idx = 0;
    int16_t hard_key_now = 0;
};

/// The lines of lists in shops and menus, and the option that is being changed.
struct MenuLists {
    Array<std::string, 580> menu_one_page_data{};
    int selOption = 0, selOptIdx = 0, selOptNum = 0;
    int8_t cock_half_wait = 0, cock_draw_alpha = 0;
};

}  // namespace seirinki
