#pragma once

#include "runtime/ui/box.h"

namespace rt::ui {

/// Sets the opacity of everything below its object, and whether it takes input.
class Group : public BoxComponent {
  public:
    float opacity = 1;
    bool accepts_input = true;    ///< whether controls take input
    bool blocks_pointers = true;  ///< if false, pointers reach what is behind

    void modify_inherited(InheritedState& state) const override {
        state.opacity *= opacity;
        state.accepts_input &= accepts_input;
        state.blocks_pointers &= blocks_pointers;
    }
};

/// Clips everything below its object to its box. The rotation of a box is ignored.
class Mask : public BoxComponent {
  public:
    /// Moves the edges inwards by this distance: left, bottom, right, top.
    Vec4 inset{0};

    void modify_inherited(InheritedState& state) const override;
};

}  // namespace rt::ui
