/*
 * Adds up frames in saved values and, once a count has lasted its full length, moves to the next
 * count, wraps to 0 after the last and plays that count's sound.
 */
#include "script/beat.h"

#include <algorithm>

#include "platform/sound.h"
#include "script/variables.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {

void beat_step(GameLib& app) {
    const auto value = [&](int i) { return place::map_visit[i]; };
    const int length = get(app, value(beat_value::length)),
              beats = get(app, value(beat_value::beats));
    // At least 1, because the count is taken modulo this number below.
    const int count = std::max(1, beats & 0xff);
    const bool free = !get(app, place::event_request) && !get(app, place::field_menu_open);
    // The elapsed frames stay as they are meanwhile, so an interrupted count resumes where it
    // stopped.
    if (length == 0 || !free) return;
    add(app, value(beat_value::frames), 1);
    if (get(app, value(beat_value::frames)) < length) return;
    const int now = (get(app, value(beat_value::now)) + 1) % count;
    set(app, value(beat_value::frames), 0);
    set(app, value(beat_value::now), now);
    MapChrUpdateChkFlgON(app);
    const int last = get(app, last_beat_sound);
    const int sound = last != 0 && now == count - 1 ? last : beats >> 8;
    if (sound != 0 && (now == 1 || last != 0)) snd_req_sub(app, sound, kChannelEffect);
}

}  // namespace seirinki
