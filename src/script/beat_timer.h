#pragma once

#include "state/saved_value.h"

namespace seirinki {
struct GameLib;

/// The beat is a repeating counter that scripts start with `@beat`, for example to time footsteps,
/// bells or wind. These are the indices of `saved::map_visit_values` at which its state is stored.
namespace beat_value {
enum : int {
    current_count = 3,  ///< the current count, which conditions of people and places can check
    elapsed_frames,
    frames_per_count,  ///< duration of each count in frames, 0 = no beat is running
    count_and_sound,   ///< number of counts, + 256 × the sound of count 1
};
}

/// The sound of the last count. If it is set, all other counts play the sound of count 1. If it is
/// 0, only count 1 has a sound.
inline constexpr SavedValue final_count_sound = saved::save_byte(6461);

/// Advances the beat by one frame and plays its sounds, unless an event is requested or the field's
/// menu is open. The beat counts 0, 1, 0, 1 …, or further if the script has set more counts.
void update_beat(GameLib& app);

}  // namespace seirinki
