#pragma once

#include "runtime/ui/box.h"

namespace rt::ui {

/// A component that draws something in its box.
class Graphic : public BoxPart {
  public:
    Colour colour;
    Colour shade;         ///< multiplied with `colour`; controls use it to show their state
    bool target = false;  ///< whether pointers can hit it
    /// Margins inside the box that don't react to pointers: left, bottom, right, top.
    Vec4 grip{0};

    bool catches(Vec2 on_canvas) const override;
};

}  // namespace rt::ui
