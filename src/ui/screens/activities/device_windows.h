#pragma once

namespace seirinki {
struct GameLib;

/// Handles the requests that screens send to the shop (`kakin_req_flg`, a `shop_request`), and runs
/// the window that shows pages of text (`show_pages`). Returns true while this window is open; the
/// game is paused during that time.
bool device_ctrl(GameLib& app);

}  // namespace seirinki
