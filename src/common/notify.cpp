/*
 * Collects two kinds of messages in `gameSystem`: general notices in a growing queue, and story
 * news in fixed slots filled up to a counter.
 */
#include "common/notify.h"

#include <algorithm>
#include <utility>

#include "state/game_system.h"

namespace seirinki {

void notify_req(GameLib& app, std::string title, std::string message, NoticeTime time) {
    NoticeQueue& queue = app.sys->notices;
    // Only notices that stay until touched are not repeated.
    const auto is_duplicate = [&](const Notice& notice) {
        // Only the notice already in the queue is checked for staying, so a brief request with the
        // same text is dropped too.
        return notice.stays_until_touch && notice.title == title && notice.message == message;
    };
    const bool is_visible = queue.step != NoticeQueue::Step::idle && is_duplicate(queue.current);
    if (is_visible || std::ranges::any_of(queue.waiting, is_duplicate)) return;
    queue.waiting.push_back(
        {std::move(title), std::move(message), time == NoticeTime::until_touch});
}

bool story_notify_req(GameLib& app, std::string_view title, std::string_view text) {
    gameSystem& sys = *app.sys;
    const auto next = static_cast<std::size_t>(sys.story_notify_cnt);
    if (next >= sys.story_notify_titile.size()) return false;
    sys.story_notify_titile[next] = title;
    sys.story_notify_msg[next] = text;
    ++sys.story_notify_cnt;
    return true;
}

void story_notify_init(GameLib& app) {
    // Resetting the counter is enough: the old texts stay until new ones overwrite them.
    app.sys->story_notify_cnt = 0;
    app.sys->expired_effect = {};
}

}  // namespace seirinki
