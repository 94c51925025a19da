#pragma once

#include <vector>

#include "runtime/scene.h"

namespace rt {
class Camera;
}  // namespace rt

namespace rt::ui {

class Box;
class Brush;

/// What holds for a part of the interface because of everything above it.
struct Sight {
    float opacity = 1;
    Rect window{-1e6f, -1e6f, 2e6f, 2e6f};  ///< what lies outside is cut off; canvas units
    bool reacts = true;                     ///< controls take input
    bool solid = true;                      ///< pointers do not reach through
};

/// A component that gives its object's box a look or a rule. It makes the box when there is none.
class BoxPart : public Component {
  public:
    Box& box() const { return *box_; }

    /// Fits the box to what is in it.
    virtual void fit() {}
    /// Places the boxes directly below.
    virtual void arrange() {}
    /// Changes what holds for this object and everything below.
    virtual void affect(Sight&) const {}
    virtual void paint(Brush&) const {}
    /// Whether pointers at this place of the canvas are meant for it.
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
/// It holds on to a part of the parent's rectangle, its anchor: when that is a point, the box keeps
/// its size; else it grows and shrinks with the parent. Set the fields as you like, they count when
/// the next picture is drawn; ask the functions to have everything in place at once.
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
    Vec2 position{0};      ///< from the anchor (its own point `pivot`) to the pivot
    Vec2 stored_size{0};   ///< how much larger than the anchor it is; its size when that is a point
    bool arranged = true;  ///< whether a row, column or grid above it may place it

    void set_anchor(Vec2 point) { anchor_min = anchor_max = point; }

    /// Its true size.
    Vec2 size() const;
    /// The same without the sides that hang on the parent, which are 0.
    Vec2 own_size() const;
    /// The rectangle seen from the pivot, which is the object's own place.
    Rect rect() const;
    /// The lower left, upper left, upper right and lower right corner in the world.
    std::array<Vec3, 4> corners();
    /// Where a camera shows it, in pixels from the lower left of the picture.
    Rect on_screen(const Camera& camera);
    /// Puts this object where its box says, and all above it.
    void settle();

    // For the canvas, which comes from above and knows the parent's size.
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
