#pragma once

#include "state/place.h"

namespace seirinki {
struct GameLib;

/// The beat is a counter that scripts start with `@beat`, for steps, bells or wind. These are the
/// elements of `place::map_visit` that hold its state.
namespace beat_value {
enum : int {
    now = 3,  ///< the count; conditions of people and places ask for it
    frames,
    length,  ///< frames for which each count lasts; 0: no beat runs
    beats,   ///< number of counts, + 256 × the sound of count 1
};
}

/// If this isn't 0, every count has a sound, and the last count has this one.
inline constexpr Place last_beat_sound = place::save_byte(6461);

/// Runs the beat for one frame while the player is free, and plays its sounds. It counts 0, 1, 0, 1
/// …, or further if the script has asked for more.
void beat_step(GameLib& app);

}  // namespace seirinki
