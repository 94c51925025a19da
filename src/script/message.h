#pragma once

namespace seirinki {
struct GameLib;

// While a message runs, no byte code does. Its text is read from the script's image into a page of
// up to ten lines, appears letter by letter and waits for a key; then the next page follows.

/// What a message waits for (`scr_msg_wait`).
enum MessageWait : int {
    kFeeding = 0,
    kForKey = 1,        ///< a key that turns the page
    kForChoice = 2,     ///< script/choices.h
    kForMoves = 3,      ///< characters and effects that the page set going
    kCommandsOnly = 4,  ///< nothing to read on the page: go on without a key
    kForFeature = 5,    ///< a shop, a battle …
    kForJump = 6,       ///< goes on elsewhere in the same frame
};

inline constexpr int kNobodySpeaks = 999;  ///< in `name_win_cod`
inline constexpr int kNodFrames = 10;      ///< `pressed_early` after a press that came too soon
inline constexpr int kJustComplete = 999;  ///< `scr_msg_draw_chk` until a complete page is drawn

/// Whether a message is being read or waits for something.
bool message_runs(const GameLib& app);
void message_step(GameLib& app);

/// Whether the page shall be turned in this frame.
bool IsScrMsgSelect(GameLib& app);
/// Applies the player's option for the speed of texts.
void txt_spd_chg(GameLib& app);

/// Shows the message window, or hides it so that only its text is seen.
void show_message_window(GameLib& app, bool shown);
bool message_window_shown(const GameLib& app);
/// Closes the window with the speaker's name: nobody speaks any more.
void close_name_window(GameLib& app);
/// Lets the game run at least this many passes without showing a new picture.
void hide_passes(GameLib& app, int passes);

}  // namespace seirinki
