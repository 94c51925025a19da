#pragma once

#include "state/types.h"

namespace seirinki {

/// Where somebody of the party is seen who stands on a place of the rules. Those lie behind each
/// other; the picture draws them out into a slanting line, so that nobody hides anybody, and its
/// rows together, so that nobody stands below the buttons and one still sees who stands back.
inline Vec3 seen_place(const Vec3& place) {
    constexpr float kMiddle = 11.45f, kSlant = 0.134f, kRows = 0.42f;
    const float middle_row = -3.7f - place.z / 30, seen_middle_row = middle_row + 0.85f;
    return {seen_middle_row + (place.x - middle_row) * kRows + (kMiddle - place.z) * kSlant,
            place.y, place.z};
}

}  // namespace seirinki
