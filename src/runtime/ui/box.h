#pragma once

#include <vector>

#include "runtime/scene.h"

namespace rt {
class Camera;
}  // namespace rt

namespace rt::ui {

class Box;
class DrawList;

/// Properties that an element of the interface inherits from all elements above it.
struct InheritedState {
    float opacity = 1;
    /// Visible area in canvas units; everything outside is clipped.
    Rect clip_area{-1e6f, -1e6f, 2e6f, 2e6f};
    bool accepts_input = true;  ///< whether controls take input
    /// Whether elements block pointers from reaching what is behind them.
    bool blocks_pointers = true;
};

/// A component that draws in its object's box or affects the layout of boxes. If the object has no
/// box, one is added.
class BoxComponent : public Component {
  public:
    Box& box() const { return *box_; }

    /// Adjusts the size of the box to its contents.
    virtual void fit_to_contents() {}
    /// Positions the boxes directly below.
    virtual void arrange_children() {}
    /// Changes the properties that this object and everything below it inherit.
    virtual void modify_inherited(InheritedState&) const {}
    virtual void paint(DrawList&) const {}
    /// Whether a pointer at this position on the canvas hits the component.
    virtual bool is_hit_by(Vec2) const { return false; }

  protected:
    BoxComponent() = default;
    BoxComponent(const BoxComponent& other) : Component(other) {}
    void on_created() override;
    void on_destroyed() override;

  private:
    Box* box_ = nullptr;
};

/// A rectangle of the interface. Lengths are in canvas units, x to the right, y up.
///
/// The anchor is a part of the parent's rectangle. If the anchor is a point, the box has a fixed
/// size; otherwise it grows and shrinks with the parent. The fields can be set at any time. The
/// functions use the new values immediately, and the screen shows them in the next frame.
class Box : public Component {
  public:
    Box() = default;
    Box(const Box& other)
        : Component(other),
          anchor_min(other.anchor_min),
          anchor_max(other.anchor_max),
          pivot(other.pivot),
          position(other.position),
          size_offset(other.size_offset),
          can_be_arranged(other.can_be_arranged) {}

    /// As fractions of the parent, from its lower left corner.
    Vec2 anchor_min{0.5f}, anchor_max{0.5f};
    Vec2 pivot{0.5f};  ///< the reference point for `position`, as a fraction of the box
    /// Offset from the anchor to the pivot. If the anchor is a rectangle, the offset starts at a
    /// point inside the anchor: `pivot` as a fraction of the anchor.
    Vec2 position{0};
    /// Size of the box minus size of the anchor; the size itself if the anchor is a point.
    Vec2 size_offset{0};
    bool can_be_arranged = true;  ///< whether a row, column or grid above it may position it

    void set_anchor(Vec2 point) { anchor_min = anchor_max = point; }

    /// Returns the actual size.
    Vec2 size() const;
    /// Returns the size, with 0 for a width or height that depends on the parent.
    Vec2 fixed_size() const;
    /// Returns the rectangle relative to the pivot, which is the position of the object.
    Rect rect() const;
    /// Returns the lower left, upper left, upper right and lower right corners in world space.
    std::array<Vec3, 4> corners();
    /// Returns the area in which a camera shows the box, in pixels from the lower left of the
    /// image.
    Rect screen_rect(const Camera& camera);
    /// Moves this object and all objects above it to the positions given by their boxes.
    void apply_layout();

    // Used by the canvas, which visits parents before their children and knows the parent's size.
    Vec2 size_within(Vec2 parent) const { return size_offset + (anchor_max - anchor_min) * parent; }
    void place_within(const Box* parent, Vec2 parent_size);
    const std::vector<BoxComponent*>& components() const { return components_; }

  private:
    friend class BoxComponent;
    Box* parent_box() const;
    void fit_to_contents() const;

    std::vector<BoxComponent*> components_;  ///< in order of creation
};

/// Returns the box of an object, adding one if there is none.
Box& box_of(Object& object);

}  // namespace rt::ui
