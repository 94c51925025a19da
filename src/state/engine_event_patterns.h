#pragma once

#include "state/types.h"

namespace seirinki {

/// A character that plays a scripted animation in place of its walk.
struct EventPattern {
    int chr = -1;  ///< -1 while it is free
    int tno = 0;   ///< number of the animation
    int step = 0;
    int spd = 1;  ///< frames a step
    int cnt = 0;  ///< frames left on this step
};

struct EventPatterns {
    Array<EventPattern, 10> event_patterns{};
};

}  // namespace seirinki
