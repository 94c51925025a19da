#pragma once

#include "runtime/math.h"

namespace rt {

/// What is around letters. Lengths are shares of the font size; 0.15 is the most that a font knows.
struct TextInk {
    float weight = 0;  ///< grows the letters themselves
    float outline = 0;
    Colour outline_colour{0.063f, 0.078f, 0.18f, 1};
    Vec2 shadow{0};  ///< where it falls, y up
    float softness = 0;
    Colour shadow_colour{0, 0, 0, 0};

    friend bool operator==(const TextInk&, const TextInk&) = default;
};

}  // namespace rt
