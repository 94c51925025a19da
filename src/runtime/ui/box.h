#pragma once

#include <vector>

#include "runtime/scene.h"

namespace rt {
class Camera;
}  // namespace rt

namespace rt::ui {

class Box;
class Brush;

/// What an element of the interface inherits from everything above it.
struct Sight {
    float opacity = 1;
    Rect window{-1e6f, -1e6f, 2e6f, 2e6f};  ///< what lies outside is cut off; canvas units
    bool reacts = true;                     ///< controls take input
    bool solid = true;                      ///< pointers don't reach what lies behind
};

/// A component that draws in its object's box or changes how boxes are laid out. If the object has
/// no box, it gets one.
class BoxPart : public Component {
  public:
    Box& box() const { return *box_; }

    /// Fits the box to what is in it.
    virtual void fit() {}
    /// Places the boxes directly below.
    virtual void arrange() {}
    /// Changes what this object and everything below inherit.
    virtual void affect(Sight&) const {}
    virtual void paint(Brush&) const {}
    /// Whether a pointer at this place of the canvas hits it.
    virtual bool catches(Vec2) const { return false; }

  protected:
    BoxPart() = default;
    BoxPart(const BoxPart& other) : Component(other) {}
    void created() override;
    void destroyed() override;

  private:
    Box* box_ = nullptr;
};

/// A rectangle of the interface. Lengths are units of its canvas, x to the right, y up.
///
/// Its anchor is a part of the parent's rectangle. If that is a point, the box keeps its size;
/// otherwise it grows and shrinks with the parent. The fields can be set at any time and take
/// effect when the next picture is drawn; the functions take them into account at once.
class Box : public Component {
  public:
    Box() = default;
    Box(const Box& other)
        : Component(other),
          anchor_min(other.anchor_min),
          anchor_max(other.anchor_max),
          pivot(other.pivot),
          position(other.position),
          stored_size(other.stored_size),
          arranged(other.arranged) {}

    Vec2 anchor_min{0.5f}, anchor_max{0.5f};  ///< as shares of the parent, from its lower left
    Vec2 pivot{0.5f};      ///< the point that `position` places, as a share of the box
    Vec2 position{0};      ///< from the anchor (its own point `pivot`) to the box's pivot
    Vec2 stored_size{0};   ///< how much larger than the anchor it is; its size when that is a point
    bool arranged = true;  ///< whether a row, column or grid above it may place it

    void set_anchor(Vec2 point) { anchor_min = anchor_max = point; }

    /// Its true size.
    Vec2 size() const;
    /// Its size, but 0 for a width or height that depends on the parent.
    Vec2 own_size() const;
    /// Its rectangle relative to the pivot, where the object itself is.
    Rect rect() const;
    /// The lower left, upper left, upper right and lower right corner in the world.
    std::array<Vec3, 4> corners();
    /// Where a camera shows it, in pixels from the lower left of the picture.
    Rect on_screen(const Camera& camera);
    /// Moves this object, and all above it, to where their boxes say.
    void settle();

    // For the canvas, which goes through the boxes from above and knows the parent's size.
    Vec2 size_within(Vec2 parent) const { return stored_size + (anchor_max - anchor_min) * parent; }
    void place_within(const Box* parent, Vec2 parent_size);
    const std::vector<BoxPart*>& parts() const { return parts_; }

  private:
    friend class BoxPart;
    Box* above() const;
    void fit() const;

    std::vector<BoxPart*> parts_;  ///< in the order in which they were made
};

/// The box of an object, made when there is none.
Box& box_of(Object& object);

}  // namespace rt::ui
