#pragma once

// What the field shows about the place where the party is, and where a script has sent the view.

#include <string>
#include <vector>

#include "state/place.h"
#include "state/types.h"

namespace seirinki {

/// An item that lasted for some steps has just worn off; the field tells so when it is free.
struct WornOff {
    int item = -1;   ///< -1 for none
    Place left;      ///< its steps
    int before = 0;  ///< what they were, in case nobody could be told
};

/// The name of the place, while it is shown.
struct ShownName {
    std::string text;
    int age = 0;  ///< frames
};

/// What the world's cells look like; each is worked out when it is first seen.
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
