#pragma once

#include <string>
#include <string_view>

namespace seirinki {
struct GameLib;

/// Queues a notice. With `lok` it stays until something is pressed, and the same one doesn't come
/// again meanwhile. `menu/notices.h` shows it.
void notify_req(GameLib& app, std::string tit, std::string mes, bool lok);

// News of the story wait until the field is free; five at the most. False when there is no room.
bool story_notify_req(GameLib& app, std::string_view title, std::string_view text);
/// Another game goes on: what waits to be told hasn't happened there.
void story_notify_init(GameLib& app);

}  // namespace seirinki
