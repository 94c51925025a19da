#pragma once

namespace seirinki {
struct GameLib;

/// Removes all notices.
void notify_ctrl_init(GameLib& app);
/// Animates and draws the current notice. Call once per frame.
void notify_ctrl(GameLib& app);

/// Whether the current notice has been shown for its full time and only stays until the player has
/// seen it.
bool notice_waits(const GameLib& app);
/// Makes a notice disappear for which `notice_waits` returns true. Call when the player has seen
/// it.
void let_notice_go(GameLib& app);

/// Shows a "saving" sign above everything else for one second. If `darkens` is set, a
/// half-transparent black covers the screen meanwhile.
void requestNotifySaveNow(GameLib& app, bool darkens);
/// Draws the "saving" sign while it is shown. Call once per frame, with the frame's duration in
/// seconds.
void ctrlNotifySaveNow(GameLib& app, float seconds);

/// Shows a message that slides in and thanks the player for spending star stones.
void thank_for_stones(GameLib& app);
/// Draws the thank-you message. Call once per frame.
void ctrl_thanks(GameLib& app);

}  // namespace seirinki
