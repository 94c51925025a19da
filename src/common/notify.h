#pragma once

#include <string>
#include <string_view>

namespace seirinki {
struct GameLib;

/// Queues a notice, which `menu/notices.h` shows. With `lok` it stays until something is pressed,
/// and isn't queued again while it waits or is shown.
void notify_req(GameLib& app, std::string tit, std::string mes, bool lok);

/// Queues a piece of news about the story, which is shown as soon as no scene runs on the field.
/// Returns false when five are waiting already.
bool story_notify_req(GameLib& app, std::string_view title, std::string_view text);
/// Drops the news that is still waiting, and an item that was just wearing off. Called when another
/// game is begun or loaded, where neither has happened.
void story_notify_init(GameLib& app);

}  // namespace seirinki
