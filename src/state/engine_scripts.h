#pragma once

// What event scripts and messages need beyond the game's own records.

#include <string>

#include "state/engine_records.h"
#include "state/types.h"

namespace seirinki {

/// Choices, portraits and the game within a message.
struct ScriptWork {
    bool m_IsEnableScriptSkip = false, m_IsBupKeep = false, m_IsEnableAutoEveFadeOutStart = false;
    bool isGetItemTbox = false, msg_name_last_set = false, no_move_flg = false;
    bool flagDrawSelScrMsg = false, m_SMINC_IsReset = false, actMessageGameWait = false;
    int zoom_tx = 0, zoom_ty = 0, msg_skip_wait = 0, scrViewX = 9999, scrViewY = 9999;
    int msg_show_flg = 0, msg_bust_clr_flg = 0, defBustupPosion = 0, firstBustupPosion = -1;
    int updateBustupPosion = -1, m_SMINC_Count = 0;
    Array<std::string, 10> m_SMINC_Name{};
    Array<std::string, 10> sel_scr_msg{}, sel_a_msg{};
    Array<int, 81> charBusupPosion{};
    Array<MessageGameWaitPara, 2> messageGameWaitPara{};
    int messageGameWaitParaCnt = 0;
    bool isHideWindowMessageGameWait = false;
    int MsgChrMoveSkipCnt = 9, msg_name_last = -1, last_cset = -1, bustup_skip = 0;
    int scr_move_wait = 0, scr_snd_memo = 0;
    Array<int, 50> def_face_name{}, def_face_chr{}, def_face_posi{}, def_face_type{};
    Array<int, 50> def_face_mouth{}, def_face_tere{}, def_face_sub_type{};
    Array<int, 50> def_face_mouth_sub_type{}, def_face_opt1{}, def_face_opt1_x{}, def_face_opt1_y{};
    Array<int, 50> def_face_opt2{}, def_face_opt2_x{}, def_face_opt2_y{};
};

}  // namespace seirinki
