#pragma once

#include "state/types.h"

namespace seirinki {

/// Where a battler of the party is drawn whose place by the rules is `place`. By the rules, the
/// members of a row stand straight behind each other. In the picture they stand in a slanting line,
/// so that none hides another. The rows lie closer together there: none is below the buttons, and
/// it can still be seen who stands further back.
inline Vec3 seen_place(const Vec3& place) {
    constexpr float kMiddle = 11.45f, kSlant = 0.134f, kRows = 0.42f;
    const float middle_row = -3.7f - place.z / 30, seen_middle_row = middle_row + 0.85f;
    return {seen_middle_row + (place.x - middle_row) * kRows + (kMiddle - place.z) * kSlant,
            place.y, place.z};
}

}  // namespace seirinki
