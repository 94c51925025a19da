#pragma once

namespace seirinki {
struct GameLib;

/// Handles the requests that screens send to the shop (`kakin_req_flg`: 6 = offer the free daily
/// bag of star stones, 7 = count the star stones again and show their number), and runs the window
/// that shows pages of text (`show_pages`). Returns true while this window is open; the game is
/// paused during that time.
bool device_ctrl(GameLib& app);

}  // namespace seirinki
