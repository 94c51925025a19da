#include "script/beat_timer.h"

#include <algorithm>

#include "platform/sound.h"
#include "script/variables.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {

void update_beat(GameLib& app) {
    const auto value = [&](int i) { return saved::map_visit_values[i]; };
    const int length = get(app, value(beat_value::frames_per_count)),
              packed = get(app, value(beat_value::count_and_sound));
    const int count = std::max(1, packed & 0xff);
    const bool can_play = !get(app, saved::event_request) && !get(app, saved::field_menu_open);
    if (length == 0 || !can_play) return;
    add(app, value(beat_value::elapsed_frames), 1);
    if (get(app, value(beat_value::elapsed_frames)) < length) return;
    const int now = (get(app, value(beat_value::current_count)) + 1) % count;
    set(app, value(beat_value::elapsed_frames), 0);
    set(app, value(beat_value::current_count), now);
    MapChrUpdateChkFlgON(app);
    const int last = get(app, last_beat_sound);
    const int sound = last != 0 && now == count - 1 ? last : packed >> 8;
    if (sound != 0 && (now == 1 || last != 0)) snd_req_sub(app, sound, kChannelEffect);
}

}  // namespace seirinki
