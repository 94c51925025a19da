#pragma once

#include "runtime/ui/box.h"

namespace rt::ui {

/// A component that draws something in its box.
class Graphic : public BoxComponent {
  public:
    Colour colour;
    Colour state_tint;           ///< multiplied with `colour`; controls use it to show their state
    bool is_hit_target = false;  ///< whether pointers can hit it
    /// Margins inside the box that don't react to pointers: left, bottom, right, top.
    Vec4 hit_inset{0};

    bool is_hit_by(Vec2 canvas_point) const override;
};

}  // namespace rt::ui
