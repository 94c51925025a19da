#pragma once

#include <string>

namespace seirinki {
struct GameLib;

/// Queues a notice. With `lok` it stays until the screen is touched.
void notify_req(GameLib& app, std::string tit, std::string mes, bool lok);
/// Forgets all notices.
void notify_ctrl_init(GameLib& app);
/// Moves and draws the notice on screen. Once a frame.
void notify_ctrl(GameLib& app);

}  // namespace seirinki
