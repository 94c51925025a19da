#pragma once

// System dialogs.

#include <string>

#include "state/types.h"

namespace seirinki {

/// Additional lines of the system dialog.
struct DialogLines {
    Array<std::string, 5> dia_sub_str{};
};

/// Values of `game_end_flg`.
enum QuitStep : int {
    kNotQuitting = 0,
    kQuitRequested = 1,
    kQuitOpening = 2,
    kQuitDialogOpen = 3,
    kQuitClosed = 4,
    kLeavingToTitle = 5,
};

/// The dialog that asks whether to quit, and its bouncing cursor.
struct QuitDialog {
    int vib_cnt = 0;
    uint8_t game_end_flg = 0, end_idx = 0;
    int title_idx = 0;  ///< cursor position on the title screen before the dialog opened
    int16_t end_y_anime = 0, end_y_anime_add = 0;
    bool end_y_jump = false;
    uint8_t end_jump_time = 0, end_y_spd = 0;
    bool menuBackDrawFlg = false;
};

/// The system dialog and the start options.
struct SystemDialog {
    std::string diaStr, diaSubStr, diaTtlStr;
    bool diaCodeDrawFlg = false;
    int dia_sub_str_col_num = 0, diaTim = 0;
    int16_t dialogAniTime = 0, menuBackFadeTime = 0, menuFadeTime = 0;
    int16_t menuFadeTime2 = 0;
    uint8_t hitFadeTime = 0;
    int8_t startOptionIdx = 0;
};

}  // namespace seirinki
