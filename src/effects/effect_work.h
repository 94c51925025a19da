#pragma once

#include <vector>

#include "effects/screen_effects.h"

// What the effects room keeps for itself. Other rooms don't include this.

namespace seirinki {

/// A screen effect on its way to where an event wants it.
struct MovingEffect {
    ScreenEffect effect;
    float target;
    float step;  ///< a frame
    int frames;  ///< still to go
};

struct EffectWork {
    std::vector<MovingEffect> moving;
};

}  // namespace seirinki
