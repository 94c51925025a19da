#include "common/notify.h"

#include <algorithm>
#include <utility>

#include "state/game_system.h"

namespace seirinki {

void notify_req(GameLib& app, std::string tit, std::string mes, bool lok) {
    NoticeBoard& board = app.sys->notices;
    const auto same = [&](const Notice& notice) {
        return notice.hold && notice.title == tit && notice.message == mes;
    };
    const bool in_sight = board.step != NoticeBoard::Step::idle && same(board.shown);
    if (in_sight || std::ranges::any_of(board.waiting, same)) return;
    board.waiting.push_back({std::move(tit), std::move(mes), lok});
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
    app.sys->story_notify_cnt = 0;
    app.sys->worn_off = {};
}

}  // namespace seirinki
