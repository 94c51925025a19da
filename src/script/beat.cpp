#include "script/beat.h"

#include <algorithm>

#include "platform/sound.h"
#include "script/variables.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {

void beat_step(GameLib& app) {
    constexpr int kNow = 3, kFrames = 4, kLength = 5, kBeats = 6;  // among the values of a visit
    const auto value = [&](int i) { return place::map_visit[i]; };
    const int length = get(app, value(kLength)), beats = get(app, value(kBeats));
    const int count = std::max(1, beats & 0xff);
    const bool free = !get(app, place::event_request) && !get(app, place::field_menu_open);
    if (length == 0 || !free) return;
    add(app, value(kFrames), 1);
    if (get(app, value(kFrames)) < length) return;
    const int now = (get(app, value(kNow)) + 1) % count;
    set(app, value(kFrames), 0);
    set(app, value(kNow), now);
    MapChrUpdateChkFlgON(app);
    if (now == 1 && beats >> 8) snd_req_sub(app, beats >> 8, kChannelEffect);
}

}  // namespace seirinki
