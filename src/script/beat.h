#pragma once

#include "state/place.h"

namespace seirinki {
struct GameLib;

/// Values of a visit (`place::map_visit`) that the beat takes.
namespace beat_value {
enum : int {
    now = 3,  ///< people and places answer to it with their conditions
    frames,
    length,  ///< frames of a beat; 0: there is none
    beats,   ///< how many, with a sound for beat 1 in the upper half
};
}

/// Where it is set, every beat is heard, and the last one is this sound.
inline constexpr Place last_beat_sound = place::save_byte(6461);

/// A script may have a value count 0, 1, 0, 1 … while the player is free.
void beat_step(GameLib& app);

}  // namespace seirinki
