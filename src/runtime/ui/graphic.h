#pragma once

#include "runtime/ui/box.h"

namespace rt::ui {

/// Something that can be seen in its box.
class Graphic : public BoxPart {
  public:
    Colour colour;
    Colour shade;         ///< multiplied in; controls show their state with it
    bool target = false;  ///< pointers are meant for it
    Vec4 grip{0};  ///< how far the box reaches inwards for pointers: left, bottom, right, top

    bool catches(Vec2 on_canvas) const override;
};

}  // namespace rt::ui
