#include "common/notify.h"

#include <utility>

#include "state/game_system.h"

namespace seirinki {

void notify_req(GameLib& app, std::string tit, std::string mes, bool lok) {
    app.sys->notices.waiting.push_back({std::move(tit), std::move(mes), lok});
}

}  // namespace seirinki
