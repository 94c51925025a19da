#pragma once

#include "runtime/math.h"

namespace rt {

/// The weight, outline and shadow of letters. Lengths are shares of the font size, up to 0.15: a
/// font's distances reach no further.
struct TextInk {
    float weight = 0;  ///< makes the letters themselves thicker
    float outline = 0;
    Colour outline_colour{0.063f, 0.078f, 0.18f, 1};
    Vec2 shadow{0};  ///< where it falls, y up
    float softness = 0;
    Colour shadow_colour{0, 0, 0, 0};

    friend bool operator==(const TextInk&, const TextInk&) = default;
};

}  // namespace rt
