/*
 * Works out where boxes lie from their anchors, pivots and offsets. Sizes are computed on request
 * and ask the parent only if the anchor is not a point. Positions are written to the objects by
 * `place_within`, which needs the parent's size. `apply_layout` does this from the top of the
 * chain down to the requested box, so `corners` and `screen_rect` don't depend on an earlier
 * canvas pass. Components add themselves to their box's list, and the layout functions run through
 * that list.
 */
#include "runtime/ui/box.h"

#include <algorithm>

#include "runtime/camera.h"

namespace rt::ui {

void BoxComponent::on_created() {
    box_ = &box_of(object());
    box_->components_.push_back(this);
}

void BoxComponent::on_destroyed() {
    if (box_) std::erase(box_->components_, this);
}

Box& box_of(Object& object) {
    if (Box* box = object.get<Box>()) return *box;
    return object.add<Box>();
}

// Looks only at the direct parent, so an object without a box ends the chain.
Box* Box::parent_box() const {
    const Object* parent = object().parent();
    return parent ? parent->get<Box>() : nullptr;
}

void Box::fit_to_contents() const {
    for (BoxComponent* component : components_) {
        if (component->is_enabled()) component->fit_to_contents();
    }
}

Vec2 Box::fixed_size() const {
    fit_to_contents();  // the contents may have changed since the last call
    return {anchor_min.x == anchor_max.x ? size_offset.x : 0,
            anchor_min.y == anchor_max.y ? size_offset.y : 0};
}

Vec2 Box::size() const {
    fit_to_contents();  // the contents may have changed since the last call
    if (anchor_min == anchor_max) return size_offset;
    const Box* parent = parent_box();
    // With anchors 0 and 1, a `size_offset` of -20 and a parent 400 wide, the width is 380.
    return size_within(parent ? parent->size() : Vec2(0));
}

Rect Box::rect() const {
    const Vec2 size = this->size();
    return {-pivot.x * size.x, -pivot.y * size.y, size.x, size.y};
}

void Box::place_within(const Box* parent, Vec2 parent_size) {
    const Vec2 anchor = anchor_min + (anchor_max - anchor_min) * pivot;
    // For an anchor at 0 in a parent 400 wide with pivot 0.5, this is -200. A `position` of 30
    // then puts the object at -170.
    const Vec2 from_pivot = parent ? (anchor - parent->pivot) * parent_size : Vec2(0);
    const Vec3 new_position(from_pivot + position, object().position().z);
    if (object().position() != new_position) object().set_position(new_position);
}

void Box::apply_layout() {
    Box* parent = parent_box();
    if (!parent) return;
    parent->apply_layout();
    // Arranging comes before placing, because it may set the position of this box.
    for (BoxComponent* component : parent->components_) {
        if (component->is_enabled()) component->arrange_children();
    }
    place_within(parent, parent->size());
}

std::array<Vec3, 4> Box::corners() {
    apply_layout();
    const Rect r = rect();
    const Mat4& to_world = object().to_world();
    const auto corner = [&](float x, float y) { return Vec3(to_world * Vec4(x, y, 0, 1)); };
    return {corner(r.x, r.y), corner(r.x, r.y + r.h), corner(r.x + r.w, r.y + r.h),
            corner(r.x + r.w, r.y)};
}

Rect Box::screen_rect(const Camera& camera) {
    const auto world = corners();
    // Two opposite corners are enough as long as the box isn't rotated on the screen.
    const Vec3 low = camera.to_screen(world[0]), high = camera.to_screen(world[2]);
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

}  // namespace rt::ui
