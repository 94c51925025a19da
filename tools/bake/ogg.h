#pragma once

#include <string>

#include "bake/music_renderer.h"

namespace bake {

/// Encodes a sound as Ogg Vorbis. The same input always gives the same bytes. If `loop_start` is at
/// least 0, it is stored in the comment LOOPSTART: the sample from which the sound repeats.
std::string encode_ogg(const Sound& sound, int channels, double quality, long loop_start = -1);

}  // namespace bake
