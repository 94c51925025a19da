#pragma once

// State of event scripts and messages that the engine keeps beside `GameLib`.

#include <string>
#include <vector>

#include "state/engine_records.h"
#include "state/types.h"

namespace seirinki {

/// An event that starts automatically when a map is entered or a point of the story is reached: its
/// number, then its conditions, as the script stores them.
using AutomaticEvent = std::vector<std::int16_t>;

/// Choices, portraits, and names that messages insert.
struct ScriptWork {
    bool m_IsEnableScriptSkip = false, m_IsBupKeep = false, m_IsEnableAutoEveFadeOutStart = false;
    bool flagDrawSelScrMsg = false, m_SMINC_IsReset = false;
    int msg_skip_wait = 0, scrViewX = 9999, scrViewY = 9999;
    bool opener_held = false;     ///< the press that started a talk is still held
    int pressed_early = 0;        ///< frames in which a page reacts to a press that came too early
    int page_pressed = -1000;     ///< `sysTim` when a new press last turned a page
    int msg_show_flg = 0;         ///< frames for which the message window still counts as shown
    int msg_show_not_flg = 0;     ///< frames since then: 0, 1, and -1 for more
    int msg_touch_clear = 0;      ///< frames in which fingers don't count, after the window came up
    int asked_portrait_side = 0;  ///< 1 left, 2 right, for the next speaker
    int msg_bust_clr_flg = 0, defBustupPosion = 0, firstBustupPosion = -1;
    int updateBustupPosion = -1, m_SMINC_Count = 0;
    Array<std::string, 10> m_SMINC_Name{};
    Array<std::string, 10> sel_scr_msg{}, sel_a_msg{};
    Array<int, 81> charBusupPosion{};
    int MsgChrMoveSkipCnt = 9, bustup_skip = 0;
    int scr_snd_memo = 0;
    int skil_butup_num = 0, skil_butup_pos = 0;  ///< a portrait put off while text is skipped
    Array<std::vector<AutomaticEvent>, 44> eve_field_map_tbl{};  ///< by map
    Array<int, 50> def_face_name{}, def_face_chr{}, def_face_posi{}, def_face_type{};
    Array<int, 50> def_face_mouth{}, def_face_tere{};
};

}  // namespace seirinki
