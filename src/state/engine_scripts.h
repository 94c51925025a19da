#pragma once

// State of event scripts and messages that is stored in the engine object, outside `GameLib`.

#include <string>
#include <vector>

#include "state/engine_records.h"
#include "state/types.h"

namespace seirinki {

/// An event that starts automatically when the party enters a map or reaches a point in the story:
/// its number, followed by its conditions, in the format of the script.
using AutomaticEvent = std::vector<std::int16_t>;

/// Value of `scrViewX` and `scrViewY` while no script positions the view.
inline constexpr int kUnsetView = 9999;

/// Choices, portraits, and names that are inserted into messages.
struct ScriptWork {
    bool m_IsEnableScriptSkip = false, m_IsBupKeep = false, m_IsEnableAutoEveFadeOutStart = false;
    bool flagDrawSelScrMsg = false, m_SMINC_IsReset = false;
    int msg_skip_wait = 0, scrViewX = kUnsetView, scrViewY = kUnsetView;
    /// The button press that started a conversation is still held.
    bool is_start_press_held = false;
    /// Frames in which a page still accepts a press that came too early.
    int early_press_frames = 0;
    int page_turned_at = -1000;  ///< value of `sysTim` when a key press last turned a message page
    int msg_show_flg = 0;        ///< frames for which the message window still counts as visible
    int msg_show_not_flg = 0;    ///< frames since the window was last drawn: 0, 1, or -1 = more
    /// Frames for which touches are ignored after the message window has appeared.
    int msg_touch_clear = 0;
    int next_portrait_side = 0;  ///< side for the next speaker's portrait: 1 = left, 2 = right
    int msg_bust_clr_flg = 0, defBustupPosion = 0, firstBustupPosion = -1;
    int updateBustupPosion = -1, m_SMINC_Count = 0;
    Array<std::string, 10> m_SMINC_Name{};
    Array<std::string, 10> sel_scr_msg{}, sel_a_msg{};
    Array<int, 81> charBusupPosion{};
    int MsgChrMoveSkipCnt = 9, bustup_skip = 0;
    int scr_snd_memo = 0;
    /// A portrait that is shown after text skipping ends.
    int skil_butup_num = 0, skil_butup_pos = 0;
    Array<std::vector<AutomaticEvent>, 44> eve_field_map_tbl{};  ///< the events of each map
    Array<int, 50> def_face_name{}, def_face_chr{}, def_face_posi{}, def_face_type{};
    Array<int, 50> def_face_mouth{}, def_face_tere{}, def_face_overlay{};
};

}  // namespace seirinki
