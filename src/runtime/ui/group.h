#pragma once

#include "runtime/ui/box.h"

namespace rt::ui {

/// Sets the opacity of everything below its object, and whether it takes input.
class Group : public BoxPart {
  public:
    float opacity = 1;
    bool reacts = true;  ///< whether controls take input
    bool solid = true;   ///< if false, pointers reach what is behind

    void affect(Sight& sight) const override {
        sight.opacity *= opacity;
        sight.reacts &= reacts;
        sight.solid &= solid;
    }
};

/// Clips everything below its object to its box. The rotation of a box is ignored.
class Mask : public BoxPart {
  public:
    /// Moves the edges inwards by this distance: left, bottom, right, top.
    Vec4 inset{0};

    void affect(Sight& sight) const override;
};

}  // namespace rt::ui
