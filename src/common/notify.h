#pragma once

#include <string>

namespace seirinki {
struct GameLib;

/// Queues a notice. With `lok` it stays until the screen is touched. `menu/notices.h` shows it.
void notify_req(GameLib& app, std::string tit, std::string mes, bool lok);

}  // namespace seirinki
