#pragma once

namespace seirinki {
struct GameLib;

/// Removes all notices.
void notify_ctrl_init(GameLib& app);
/// Animates and draws the current notice. Call once per frame.
void notify_ctrl(GameLib& app);

/// Whether the current notice has been shown for its full time and only stays until the player has
/// seen it.
bool can_dismiss_notice(const GameLib& app);
/// Makes a notice disappear for which `can_dismiss_notice` returns true. Call when the player has
/// seen it.
void dismiss_notice(GameLib& app);

/// Shows a "saving" sign above everything else for one second. If `should_darken` is set, a
/// half-transparent black covers the screen meanwhile.
void requestNotifySaveNow(GameLib& app, bool should_darken);
/// Draws the "saving" sign while it is shown. Call once per frame, with the frame's duration in
/// seconds.
void ctrlNotifySaveNow(GameLib& app, float seconds);

/// Shows a message that slides in and thanks the player for spending star stones.
void show_stone_thanks(GameLib& app);
/// Draws the thank-you message. Call once per frame.
void update_stone_thanks(GameLib& app);

}  // namespace seirinki
