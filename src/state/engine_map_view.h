#pragma once

// What the field shows about the party's place, and the position to which a script has moved the
// view.

#include <string>
#include <vector>

#include "state/place.h"
#include "state/types.h"

namespace seirinki {

/// An item whose effect lasts for a number of steps and has just ended. The field tells the player
/// as soon as it is free.
struct WornOff {
    int item = -1;   ///< -1 for none
    Place left;      ///< where its remaining steps are stored
    int before = 0;  ///< its last number of steps, restored if the player can't be told
};

/// The name of the place, while it is shown.
struct ShownName {
    std::string text;
    int age = 0;  ///< frames
};

/// How the cells of the world map look. Each cell is calculated when it is first seen.
struct WorldLooks {
    std::vector<int> grounds;  ///< tiles by cell, -1 for those not yet known
    std::vector<float> tones;  ///< how dark sea and land are at the upper left corner of a cell
};

struct MapShow {
    WorldLooks world_looks;
    WornOff worn_off;
    ShownName shown_name;
    Vec3 m_ViewPosition{}, m_TargetViewPosition{};
};

}  // namespace seirinki
