#pragma once

#include "runtime/ui/box.h"

namespace seirinki::XdGUI {

/// Parts of its parent to which a box can be anchored.
enum class AnchorPresets {
    TopLeft,
    TopCenter,
    TopRight,
    MiddleLeft,
    MiddleCenter,
    MiddleRight,
    BottomLeft,
    BottonCenter,
    BottomRight,
    BottomStretch,
    VertStretchLeft,
    VertStretchRight,
    VertStretchCenter,
    HorStretchTop,
    HorStretchMiddle,
    HorStretchBottom,
    StretchAll,
};

/// Points of a box, row by row from the top left.
enum class PivotPresets {
    TopLeft,
    TopCenter,
    TopRight,
    MiddleLeft,
    MiddleCenter,
    MiddleRight,
    BottomLeft,
    BottomCenter,
    BottomRight,
};
void SetPivot(rt::ui::Box& box, PivotPresets preset);  ///< nobody calls it yet

// Nobody calls these yet; each says what it is for.

/// Anchors a box to a part of its parent and places it at (x, y) from there. `BottomStretch` keeps
/// the anchor that the box has.
void SetAnchor(rt::ui::Box& box, AnchorPresets preset, float x = 0, float y = 0);

}  // namespace seirinki::XdGUI
