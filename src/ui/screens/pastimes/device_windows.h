#pragma once

namespace seirinki {
struct GameLib;

/// Handles the engine's requests to the shop (`kakin_req_flg`: 6 = get more stones, 7 = count the
/// stones again) and draws the open window. Returns true while a window is open; the game is paused
/// during that time.
bool device_ctrl(GameLib& app);

}  // namespace seirinki
