#pragma once

namespace seirinki {
struct GameLib;

/// Forgets all notices.
void notify_ctrl_init(GameLib& app);
/// Moves and draws the notice on screen. Once a frame.
void notify_ctrl(GameLib& app);

/// Whether a notice has been on the screen for its time and only waits for the player to see it.
bool notice_waits(const GameLib& app);
/// Lets such a notice go, because the player has seen it.
void let_notice_go(GameLib& app);

/// Shows for a second, above everything else, that the game is being saved. If `darkens` is set,
/// the screen is half dark meanwhile.
void requestNotifySaveNow(GameLib& app, bool darkens);
/// Draws this sign while it is shown. Called once a frame, with the seconds that the frame took.
void ctrlNotifySaveNow(GameLib& app, float seconds);

/// Thanks the player for spending star stones, with a message that slides in.
void thank_for_stones(GameLib& app);
/// Draws that message. Called once a frame.
void ctrl_thanks(GameLib& app);

}  // namespace seirinki
