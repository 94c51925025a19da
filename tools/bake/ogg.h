#pragma once

#include <optional>
#include <string>

#include "bake/music_renderer.h"

namespace bake {

/// Encodes a sound as Ogg Vorbis. The same input always gives the same bytes. `loop_start` is the
/// frame from which the sound repeats. It is stored in the comment LOOPSTART.
std::string encode_ogg(const Sound& sound, int channels, double quality,
                       std::optional<std::size_t> loop_start = std::nullopt);

}  // namespace bake
