#pragma once

#include "runtime/math.h"

namespace rt {

/// The weight, outline and shadow of letters. Lengths are fractions of the font size. The maximum
/// is 0.15, because a font's distance fields don't extend further.
struct GlyphStyle {
    float weight = 0;  ///< makes the letters themselves thicker
    float outline_width = 0;
    Colour outline_colour{0.063f, 0.078f, 0.18f, 1};
    Vec2 shadow_offset{0};  ///< offset of the shadow, y up
    float shadow_softness = 0;
    Colour shadow_colour{0, 0, 0, 0};

    friend bool operator==(const GlyphStyle&, const GlyphStyle&) = default;
};

}  // namespace rt
