#pragma once

#include "data/table.h"

namespace seirinki {

/// The dimensions of an enemy's model at the usual size when it stands in the middle.
struct EnemySize {
    int width, height;    ///< of the body on the screen, in pixels
    int centre_offset;    ///< offset to the right from the feet to the middle of the body
    float shadow_width;   ///< width of its shadow in scene units
    float shadow_offset;  ///< offset to the left from the feet to the middle of the shadow
};

/// Indexed by enemy model, 0-57.
extern const List<EnemySize> enemy_sizes;

}  // namespace seirinki
