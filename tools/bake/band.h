#pragma once

#include <vector>

#include "bake/abc.h"

namespace bake {

constexpr int kSoundRate = 44100;

/// Samples from -1 to 1, left and right in turn.
struct Sound {
    std::vector<float> samples;

    std::size_t frames() const { return samples.size() / 2; }
    void resize(double seconds) {
        samples.resize(2 * static_cast<std::size_t>(seconds * kSoundRate));
    }
};

/// Plays a tune on the instruments of the system's small soundfont, for so many seconds. In a loop
/// the last notes still ring while the tune starts again.
Sound perform(const Tune& tune, double seconds, bool loop);

/// Makes a sound as loud as the others: its louder parts come to lie `level` decibels below full
/// scale. `share` says which parts these are, from the quietest half second (0) to the loudest (1).
/// Peaks are rounded off.
void level_out(Sound& sound, double level, double share);

}  // namespace bake
