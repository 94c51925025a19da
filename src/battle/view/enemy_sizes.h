#pragma once

#include "data/table.h"

namespace seirinki {

/// How much room an enemy's model takes when it has the usual size and stands in the middle.
struct EnemySize {
    int width, height;   ///< of the body on the screen, in dots
    int aside;           ///< of its middle to the right of the feet's
    float shadow;        ///< width of its shadow in scene units
    float shadow_aside;  ///< of the shadow's middle
};

/// By enemy model 0-57.
extern const List<EnemySize> enemy_sizes;

}  // namespace seirinki
