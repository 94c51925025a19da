#pragma once

namespace seirinki {
struct GameLib;

// Byte code doesn't run while a message is open. The text of the message is read from the script's
// image into a page of up to ten lines. The page appears letter by letter and waits for a key; then
// the next page follows.

/// What a message waits for (`scr_msg_wait`).
enum MessageWait : int {
    kNotWaiting = 0,
    kWaitForKey = 1,      ///< a key that turns the page
    kWaitForChoice = 2,   ///< script/choices.h
    kWaitForMoves = 3,    ///< characters and effects that the page has started
    kCommandsOnly = 4,    ///< a page without text, which doesn't need a key
    kWaitForFeature = 5,  ///< a shop, a battle …
    kWaitForJump = 6,     ///< a jump, which is carried out in the same frame
};

inline constexpr int kMessageWindowTop = 504;  ///< y on a screen without margins
/// Values of `name_win_cod` that aren't names. The second one hides the message window while
/// characters move after a page.
inline constexpr int kNoSpeaker = 999, kHideWindowDuringMoves = 998;
/// `early_press_frames` starts at this value after a key press that came too early. While it counts
/// down, the marker for the next page is drawn lower.
inline constexpr int kEarlyPressFrames = 10;
/// Frames after which a complete page is added to the history. `scr_msg_draw_chk` counts them down
/// to 0.
inline constexpr int kLogDelayFrames = 8;

/// Whether a message is open, including while it waits for something.
bool is_message_open(const GameLib& app);
void update_message(GameLib& app);

/// Whether to turn the page in this frame.
bool IsScrMsgSelect(GameLib& app);
/// Applies the player's text speed option.
void txt_spd_chg(GameLib& app);

/// Shows or hides the message window. The text stays visible either way.
void show_message_window(GameLib& app, bool visible);
bool is_message_window_visible(const GameLib& app);
/// Closes the window with the speaker's name, because nobody is speaking any more.
void close_name_window(GameLib& app);
/// Runs at least this many passes of the game without showing a new frame.
void suppress_rendering(GameLib& app, int frames);

}  // namespace seirinki
