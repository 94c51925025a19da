#pragma once

#include "runtime/image.h"
#include "runtime/math.h"

namespace seirinki {

/// What a single particle looks like; all are white.
enum class Grain { glow, star, ring, smoke, slash, drop, leaf, stone, ray };
inline constexpr int kGrains = 9;

/// One picture with all of them, drawn by sums.
rt::Image draw_grains();
/// Where one of them lies in it, from 0 to 1 with y upwards.
rt::Rect place_of(Grain grain);

}  // namespace seirinki
