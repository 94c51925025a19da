#pragma once

// The name of the current place and other information that the field shows, and the position to
// which a script has moved the view.

#include <string>
#include <vector>

#include "state/saved_value.h"
#include "state/types.h"

namespace seirinki {

/// An item whose effect lasted for a number of steps and has just ended. The player is told as soon
/// as no event is running.
struct ExpiredEffect {
    int item = -1;               ///< -1 = none
    SavedValue remaining_steps;  ///< where the save stores the item's remaining steps
    /// The previous number of steps, restored if the player can't be told now.
    int previous_steps = 0;
};

/// The name of the current place, while the screen shows it.
struct LocationBanner {
    std::string text;
    int age = 0;  ///< number of frames for which it has been shown
};

/// The appearance of the cells on the world map. Each cell is calculated when it is first visible.
struct WorldCellCache {
    std::vector<int> tiles;  ///< tile of each cell, -1 = not calculated yet
    std::vector<float>
        darkness;  ///< darkness of sea and land at the upper left corner of each cell
};

struct MapDisplay {
    WorldCellCache world_cells;
    ExpiredEffect expired_effect;
    LocationBanner location_banner;
    Vec3 m_ViewPosition{}, m_TargetViewPosition{};
};

}  // namespace seirinki
