#pragma once

// The state of the keys, as the rest of the game reads it.

#include <string>

#include "state/types.h"

namespace seirinki {

/// Key presses and repeats, labels of the soft keys, and the results of open menus.
struct KeyCounters {
    Array<std::string, 2> soft_label{};
    Array<int8_t, 2> menu_return{}, c_menu_return{};
    int64_t key = 0, joyCnt = 0, joyCntPad = 0, joyCntPadCnt = 0, joyPad = 0, joy_mem = 0;
    int16_t key_pad_chg_draw = 0, pad_chg_wait = 0;
    bool isSoftKeyRetMojiNext = false;
};

/// Bits of `mnuFlg`: the menus that are open on top of the field. 0 = none.
enum MenuState : int {
    kTopMenuOpen = 0x20,
    kEngineMenuOpen = 0x20000000,  ///< a menu of `menu/engine`
    /// A screen that was opened without the menu, such as the world map.
    kScreenOverField = 0x40000000,
};

/// Masks with one bit for each logical key, and the main phase.
struct KeyMasks {
    int64_t joy = 0, joyTrg = 0, joyAdd = 0, joyAddTrg = 0, joyAddOld = 0;
    int64_t joy_wait = 0, joyOld = 0;
    int mnuFlg = 0, gamPha = 0;
    int16_t not_flip_cnt = 0, not_flip_cnt_w = 0;
    int16_t msg_not_clr_cnt = 0;
};

/// Keys that were just released, are held or were just pressed.
struct KeyTriggers {
    int dialogFlg = 0;
    int8_t sys_key_req_hosei_flg = 0;
    bool gamIniFlg = false;
    int64_t joyOffTrg = 0, joyNowTrg = 0, joyOldOffTrg = 0;
};

/// The cursor of the current list, and the size of that list.
struct Selection {
    int selNum = 0, selMax = 0, selVec = 0;
    int selXlen = 0, selLoopMode = 0, selOpt = 0;
    int8_t genFlgKeep = 0;
};

}  // namespace seirinki
