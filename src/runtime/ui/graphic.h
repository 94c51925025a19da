#pragma once

#include "runtime/ui/box.h"

namespace rt::ui {

/// A component that draws something in its box.
class Graphic : public BoxPart {
  public:
    Colour colour;
    Colour shade;         ///< multiplied in; controls show their state with it
    bool target = false;  ///< pointers can hit it
    Vec4 grip{0};         ///< how much smaller the box is for pointers: left, bottom, right, top

    bool catches(Vec2 on_canvas) const override;
};

}  // namespace rt::ui
