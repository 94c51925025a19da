#pragma once

namespace seirinki {
struct GameLib;

// Byte code doesn't run while a message is open. The text of the message is read from the script's
// image into a page of up to ten lines. The page appears letter by letter and waits for a key; then
// the next page follows.

/// What a message waits for (`scr_msg_wait`).
enum MessageWait : int {
    kFeeding = 0,
    kForKey = 1,        ///< a key that turns the page
    kForChoice = 2,     ///< script/choices.h
    kForMoves = 3,      ///< characters and effects that the page has started
    kCommandsOnly = 4,  ///< a page without text, which doesn't need a key
    kForFeature = 5,    ///< a shop, a battle …
    kForJump = 6,       ///< a jump, which is carried out in the same frame
};

inline constexpr int kNobodySpeaks = 999;  ///< value of `name_win_cod`
/// `pressed_early` starts at this value after a key press that came too early. While it counts
/// down, the marker for the next page is drawn lower.
inline constexpr int kNodFrames = 10;
inline constexpr int kJustComplete = 999;  ///< `scr_msg_draw_chk` until the page is drawn

/// Whether a message is open, including while it waits for something.
bool message_runs(const GameLib& app);
void message_step(GameLib& app);

/// Whether to turn the page in this frame.
bool IsScrMsgSelect(GameLib& app);
/// Applies the player's text speed option.
void txt_spd_chg(GameLib& app);

/// Shows or hides the message window. The text stays visible either way.
void show_message_window(GameLib& app, bool shown);
bool message_window_shown(const GameLib& app);
/// Closes the window with the speaker's name, because nobody is speaking any more.
void close_name_window(GameLib& app);
/// Runs at least this many passes of the game without showing a new frame.
void hide_passes(GameLib& app, int passes);

}  // namespace seirinki
