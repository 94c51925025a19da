#pragma once

namespace seirinki {
struct GameLib;

// A message runs: its text is fed from the script's image into a page of up to ten lines, appears
// letter by letter, waits for a key and goes on. While one runs the byte code rests.

/// What a message waits for (`scr_msg_wait`).
enum MessageWait : int {
    kFeeding = 0,
    kForKey = 1,        ///< the page is complete
    kForChoice = 2,     ///< script/choices.h
    kForMoves = 3,      ///< characters and effects that the page set going
    kCommandsOnly = 4,  ///< nothing to read on the page: go on without a key
    kForFeature = 5,    ///< a shop, a battle …
    kForJump = 6,       ///< goes on elsewhere in the same frame
};

inline constexpr int kNobodySpeaks = 999;  ///< in `name_win_cod`
inline constexpr int kNodFrames = 10;      ///< in `pressed_early`, after such a press
inline constexpr int kJustComplete = 999;  ///< in `scr_msg_draw_chk`, until the page has been drawn

/// Whether a message is being fed or waits for something.
bool message_runs(const GameLib& app);
void message_step(GameLib& app);

/// Whether the page shall be turned in this frame.
bool IsScrMsgSelect(GameLib& app);
/// Takes over the option for the speed of texts.
void txt_spd_chg(GameLib& app);

/// The window can be switched off, so that only its text is seen.
void show_message_window(GameLib& app, bool shown);
bool message_window_shown(const GameLib& app);
/// Nobody is speaking any more.
void close_name_window(GameLib& app);
/// Keeps the picture as it is for at least so many passes.
void hide_passes(GameLib& app, int passes);

}  // namespace seirinki
