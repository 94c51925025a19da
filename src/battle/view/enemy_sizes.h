#pragma once

#include "data/table.h"

namespace seirinki {

/// How much room an enemy's model takes when it has the usual size and stands in the middle.
struct EnemySize {
    int width, height;   ///< of the body on the screen, in dots
    int aside;           ///< from the middle of the feet to that of the body, to the right
    float shadow;        ///< width of its shadow in scene units
    float shadow_aside;  ///< from the feet to the middle of the shadow, to the right
};

/// By enemy model 0-57.
extern const List<EnemySize> enemy_sizes;

}  // namespace seirinki
