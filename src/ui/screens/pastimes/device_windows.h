#pragma once

namespace seirinki {
struct GameLib;

/// Answers the engine's requests to the shop (`kakin_req_flg`: 6 more stones, 7 look after them)
/// and draws the window that is open. True while one is: the game stands still.
bool device_ctrl(GameLib& app);

}  // namespace seirinki
