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

/// The points of a box that can be its pivot, row by row from the top left.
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
void SetPivot(rt::ui::Box& box, PivotPresets preset);  ///< not called yet

// Not called yet.

/// Anchors a box to a part of its parent and places it at (x, y) relative to the anchor.
/// `BottomStretch` keeps the current anchor of the box.
void SetAnchor(rt::ui::Box& box, AnchorPresets preset, float x = 0, float y = 0);

}  // namespace seirinki::XdGUI
