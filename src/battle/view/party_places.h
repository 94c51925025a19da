#pragma once

#include "state/types.h"

namespace seirinki {

/// Returns the position at which a battler of the party is drawn if its position in the rules is
/// `place`. In the rules, the members of a row stand directly behind each other. On the screen,
/// they stand in a diagonal line, so that none hides another. The rows are closer together on the
/// screen, so that no row is covered by the buttons, but it is still visible who stands further
/// back.
inline Vec3 seen_place(const Vec3& place) {
    constexpr float kMiddle = 11.45f, kSlant = 0.134f, kRows = 0.42f;
    const float middle_row = -3.7f - place.z / 30, seen_middle_row = middle_row + 0.85f;
    return {seen_middle_row + (place.x - middle_row) * kRows + (kMiddle - place.z) * kSlant,
            place.y, place.z};
}

}  // namespace seirinki
