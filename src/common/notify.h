#pragma once

#include <string>
#include <string_view>

namespace seirinki {
struct GameLib;

/// How long a notice is shown: for two seconds, or until the player presses something.
enum class NoticeTime { brief, until_touch };
/// Queues a notice, which `menu/notices.h` shows. A notice that stays until touched isn't queued
/// again while it is waiting or shown.
void notify_req(GameLib& app, std::string title, std::string message, NoticeTime time);

/// Queues news about the story, which is shown as soon as no scene is running on the field. Returns
/// false if five are already waiting.
bool story_notify_req(GameLib& app, std::string_view title, std::string_view text);
/// Drops story news that hasn't been shown yet, and the pending notice that an item's effect has
/// ended. Call when another game is started or loaded, because they belong to the previous one.
void story_notify_init(GameLib& app);

}  // namespace seirinki
