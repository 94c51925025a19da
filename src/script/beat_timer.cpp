/*
 * Keeps a repeating count in saved values: frames add up until the current count has lasted long
 * enough, then the next count is stored and its sound, if it has one, is requested.
 */
#include "script/beat_timer.h"

#include <algorithm>

#include "platform/sound.h"
#include "script/variables.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

/// Returns the sound of a count of the beat, which counts up from 0. Returns 0 for silence.
/// `common_sound` is the sound of count 1.
int sound_of_count(const GameLib& app, int count, int number_of_counts, int common_sound) {
    const int final_sound = get(app, final_count_sound);
    if (final_sound == 0) return count == 1 ? common_sound : 0;
    // With 4 counts, common sound 7 and final sound 9, counts 0, 1 and 2 play 7 and count 3 plays
    // 9.
    return count == number_of_counts - 1 ? final_sound : common_sound;
}

}  // namespace

void update_beat(GameLib& app) {
    const auto value = [&](int i) { return saved::map_visit_values[i]; };
    const int frames_per_count = get(app, value(beat_value::frames_per_count)),
              count_and_sound = get(app, value(beat_value::count_and_sound));
    // The low byte is the number of counts: 1794 = 7 × 256 + 2 means 2 counts and sound 7. A low
    // byte of 0 becomes 1, which keeps the modulo below from dividing by zero.
    const int number_of_counts = std::max(1, count_and_sound & 0xff),
              common_sound = count_and_sound >> 8;
    const bool can_play = !get(app, saved::event_request) && !get(app, saved::field_menu_open);
    if (frames_per_count == 0 || !can_play) return;
    add(app, value(beat_value::elapsed_frames), 1);
    if (get(app, value(beat_value::elapsed_frames)) < frames_per_count) return;
    const int next_count = (get(app, value(beat_value::current_count)) + 1) % number_of_counts;
    set(app, value(beat_value::elapsed_frames), 0);
    set(app, value(beat_value::current_count), next_count);
    MapChrUpdateChkFlgON(app);  // characters can depend on the count
    const int sound = sound_of_count(app, next_count, number_of_counts, common_sound);
    if (sound != 0) snd_req_sub(app, sound, kChannelEffect);
}

}  // namespace seirinki
