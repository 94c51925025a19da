#pragma once

#include "runtime/math.h"

namespace seirinki::XdGUI::Bridge {

inline constexpr rt::Colour COLOR_WHITE{1, 1, 1, 1}, COLOR_HALF_WHITE{1, 1, 1, 0.5f},
    COLOR_BLACK{0, 0, 0, 1}, COLOR_HALF_BLACK{0, 0, 0, 0.5f}, COLOR_YELLOW{1, 1, 0, 1},
    COLOR_RED{1, 0, 0, 1}, COLOR_LIGHT_RED{1, 0.49f, 0.49f, 1}, COLOR_LIGHT_BLUE{0, 1, 1, 1};
/// The colours of values that would rise or fall. They are readable on the dark blue panels.
inline constexpr rt::Colour COLOR_BETTER = COLOR_LIGHT_BLUE, COLOR_WORSE{1, 0.55f, 0.5f, 1};
/// Returns the colour for a value that would change by this amount.
constexpr rt::Colour change_colour(int change) {
    if (change == 0) return COLOR_WHITE;
    return change > 0 ? COLOR_BETTER : COLOR_WORSE;
}
/// The colour of gains, as 0xRRGGBB.
inline constexpr int kGainColour = 0xffe6a0;

}  // namespace seirinki::XdGUI::Bridge
