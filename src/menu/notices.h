#pragma once

namespace seirinki {
struct GameLib;

/// Forgets all notices.
void notify_ctrl_init(GameLib& app);
/// Moves and draws the notice on screen. Once a frame.
void notify_ctrl(GameLib& app);

/// Whether one has been there for its time and only waits to be seen.
bool notice_waits(const GameLib& app);
/// It has been seen.
void let_notice_go(GameLib& app);

/// For a second a sign says that the game is being saved, whatever else is on the screen, which can
/// be half dark meanwhile.
void requestNotifySaveNow(GameLib& app, bool darkens);
/// Draws the sign while it is there. Once a frame, which took so many seconds.
void ctrlNotifySaveNow(GameLib& app, float seconds);

/// Words that slide in for whoever has spent star stones.
void thank_for_stones(GameLib& app);
/// Draws them. Once a frame.
void ctrl_thanks(GameLib& app);

}  // namespace seirinki
