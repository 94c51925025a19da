#pragma once

namespace seirinki {
struct GameLib;

/// Answers the engine's requests to the shop (`kakin_req_flg`: 6 asks for more stones, 7 to count
/// them again) and draws the open window. Returns true while a window is open: the game stands
/// still then.
bool device_ctrl(GameLib& app);

}  // namespace seirinki
