#pragma once

#include "runtime/ui/box.h"

namespace rt::ui {

/// Fades everything below its object together, and decides whether that takes input.
class Group : public BoxPart {
  public:
    float opacity = 1;
    bool reacts = true;  ///< controls take input
    bool solid = true;   ///< off: pointers reach what lies behind

    void affect(Sight& sight) const override {
        sight.opacity *= opacity;
        sight.reacts &= reacts;
        sight.solid &= solid;
    }
};

/// Cuts off what lies outside its box. Boxes that are turned count as upright.
class Mask : public BoxPart {
  public:
    /// Edges are moved inwards by this much: left, bottom, right, top.
    Vec4 inset{0};

    void affect(Sight& sight) const override;
};

}  // namespace rt::ui
