#pragma once

#include "state/types.h"

namespace seirinki {

/// Returns the position at which a battler of the party is drawn if its position in the rules is
/// `position`. In the rules, the members of a row stand directly behind each other. On the screen,
/// they stand in a diagonal line, so that none hides another. The rows are closer together on the
/// screen, so that no row is covered by the buttons, but it is still visible who stands further
/// back.
inline Vec3 displayed_position(const Vec3& position) {
    constexpr float kMiddleDepth = 11.45f, kSlant = 0.134f;
    constexpr float kRowScale = 0.42f, kShiftToEnemies = 0.85f;
    // x of the middle row in the rules, where the rows are slightly slanted, too.
    const float middle_row = -3.7f - position.z / 30;
    const float distance_from_middle_row = (position.x - middle_row) * kRowScale;
    const float diagonal_offset = (kMiddleDepth - position.z) * kSlant;
    return {middle_row + kShiftToEnemies + distance_from_middle_row + diagonal_offset, position.y,
            position.z};
}

}  // namespace seirinki
