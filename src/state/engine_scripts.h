#pragma once

// What event scripts and messages need beyond the game's own records.

#include <string>
#include <string_view>
#include <vector>

#include "state/engine_records.h"
#include "state/types.h"

namespace seirinki {

struct GameLib;

/// What scripts ask of the map and of who walks on it. The field puts its own functions here when
/// it is set up; until then they do nothing.
struct FieldForScripts {
    /// Puts the leader on a place of the map, in dots.
    void (*chara_worp)(GameLib& app, int x, int y, int facing) = [](GameLib&, int, int, int) {};
    /// Finishes the moves that run, as if so many frames had passed.
    void (*chr_move_finish)(GameLib& app, int frames) = [](GameLib&, int) {};
    /// Makes the characters that the last search of the event table found.
    void (*char_make_ctrl)(GameLib& app) = [](GameLib&) {};
    /// Puts a character that a script has hidden back to where it stands.
    void (*place_again)(GameLib& app, int character) = [](GameLib&, int) {};
    /// Limits the view to the part of the map around a place, in dots.
    void (*gctrl_map_stop_set)(GameLib& app, int x, int y) = [](GameLib&, int, int) {};
    /// Runs a move list of the byte code; true when it is over.
    bool (*chr_mov_ctrl)(GameLib& app, int list) = [](GameLib&, int) { return true; };
    /// The view follows a character, or its halves follow two.
    void (*view_follows)(GameLib& app, int first, int second) = [](GameLib&, int, int) {};
    /// A word of `%c` about who stands on the map, with its numbers as they are written.
    void (*message_keyword)(GameLib& app, std::string_view word, std::string_view numbers) =
        [](GameLib&, std::string_view, std::string_view) {};
    /// A message is over: who was spoken to turns back, balloons go, the player may talk again.
    void (*message_ended)(GameLib& app) = [](GameLib&) {};
    /// A vehicle (1 to 3) was parked or taken, or stands somewhere else (axis 0 is x).
    void (*world_flg_ride_map_set)(GameLib& app, int vehicle, int state) = [](GameLib&, int, int) {
    };
    void (*world_ride_pos_set)(GameLib& app, int vehicle, int axis, int at) = [](GameLib&, int, int,
                                                                                 int) {};
    /// A treasure box is open from now on: on the map, in the saved game and in the counters.
    void (*box_opened)(GameLib& app, int box) = [](GameLib&, int) {};
    /// Begins the map's own music, after a warp or a message.
    void (*map_music)(GameLib& app) = [](GameLib&) {};
    /// Draws what lies between the map and its messages, and the name of the place above both.
    void (*draw_over_map)(GameLib& app) = [](GameLib&) {};
    void (*draw_map_name)(GameLib& app) = [](GameLib&) {};
};

/// An event that begins by itself when a map is entered or a story point is reached: its number,
/// then its conditions, as the script has them.
using AutomaticEvent = std::vector<std::int16_t>;

/// Choices, portraits and the game within a message.
struct ScriptWork {
    bool m_IsEnableScriptSkip = false, m_IsBupKeep = false, m_IsEnableAutoEveFadeOutStart = false;
    bool flagDrawSelScrMsg = false, m_SMINC_IsReset = false;
    int msg_skip_wait = 0, scrViewX = 9999, scrViewY = 9999;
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
    FieldForScripts field_for_scripts;
    Array<std::vector<AutomaticEvent>, 44> eve_field_map_tbl{};  ///< by map
    Array<int, 50> def_face_name{}, def_face_chr{}, def_face_posi{}, def_face_type{};
    Array<int, 50> def_face_mouth{}, def_face_tere{};
};

}  // namespace seirinki
