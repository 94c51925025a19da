#pragma once

namespace seirinki {
struct GameLib;

/// Forgets all notices.
void notify_ctrl_init(GameLib& app);
/// Moves and draws the notice on screen. Once a frame.
void notify_ctrl(GameLib& app);

/// For a second a sign says that the game is being saved, whatever else is on the screen.
void requestNotifySaveNow(GameLib& app);
/// Draws the sign while it is there. Once a frame, which took so many seconds.
void ctrlNotifySaveNow(GameLib& app, float seconds);

}  // namespace seirinki
