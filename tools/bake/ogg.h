#pragma once

#include <string>

#include "bake/band.h"

namespace bake {

/// The bytes of an Ogg Vorbis file, the same every time. With `loop_start` at least 0 the file says
/// from where on it repeats (the comment LOOPSTART, in samples).
std::string ogg_of(const Sound& sound, int channels, double quality, long loop_start = -1);

}  // namespace bake
