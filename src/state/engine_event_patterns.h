#pragma once

#include "state/types.h"

namespace seirinki {

/// A character that plays a scripted animation instead of its walking animation.
struct EventAnimation {
    int chr = -1;  ///< -1 while this entry is unused
    int tno = 0;   ///< number of the animation
    int step = 0;
    int spd = 1;  ///< frames per step
    int cnt = 0;  ///< frames left in this step
};

struct EventAnimations {
    Array<EventAnimation, 10> event_animations{};
};

}  // namespace seirinki
