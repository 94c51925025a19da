#pragma once

#include <vector>

#include "bake/abc.h"

namespace bake {

constexpr int kSoundRate = 44100;
constexpr int kChannels = 2;  ///< left and right

/// Stereo samples from -1 to 1, with the left and right channels interleaved. A frame is one sample
/// of each channel.
struct Sound {
    std::vector<float> samples;

    std::size_t frames() const { return samples.size() / kChannels; }
    void resize(double seconds) {
        samples.resize(kChannels * static_cast<std::size_t>(seconds * kSoundRate));
    }
};

/// How often a tune is played. In a loop, the last notes fade out over the beginning of the next
/// repetition.
enum class Playback { once, loop };

/// Plays a tune for this many seconds with the instruments of the system's small soundfont.
Sound render_tune(const Tune& tune, double seconds, Playback playback);

/// Fades out the last part of a sound.
void fade_out(Sound& sound, double seconds);

/// Adjusts the volume of a sound to that of the others. `quantile` selects one half second of the
/// sound by its loudness, from the quietest (0) to the loudest (1). Afterwards, this half second is
/// `headroom_db` decibels below full scale. Peaks are compressed instead of clipped.
void normalise_volume(Sound& sound, double headroom_db, double quantile);

}  // namespace bake
