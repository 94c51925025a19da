#include "runtime/ui/scroll.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace rt::ui {
namespace {

/// Returns a pointer's position in an object's box, as fractions from the lower left.
Vec2 share_of(const Object& object, const Pointer& pointer) {
    const Rect r = object.get<Box>()->rect();
    const Vec2 local(glm::inverse(object.to_world()) * Vec4(pointer.point, 0, 1));
    return {r.w > 0 ? (local.x - r.x) / r.w : 0, r.h > 0 ? (local.y - r.y) / r.h : 0};
}

}  // namespace

// ScrollBar

void ScrollBar::set_value(float value) {
    value = std::clamp(value, 0.0f, 1.0f);
    if (value == value_) return;
    value_ = value;
    place_handle();
    on_change.call(value);
}

void ScrollBar::set_length(float length) {
    constexpr float kSmallest = 32;  // minimum length for use with a finger
    const Vec2 size = object().get<Box>()->size();
    const float rail = direction == Direction::bottom_to_top ? size.y : size.x;
    if (length > 0 && rail > kSmallest) length = std::max(length, kSmallest / rail);
    length_ = std::clamp(length, 0.0f, 1.0f);
    place_handle();
}

void ScrollBar::place_handle() {
    if (!handle) return;
    const float start = value_ * (1 - length_);
    const bool upright = direction == Direction::bottom_to_top;
    handle->anchor_min = upright ? Vec2(0, start) : Vec2(start, 0);
    handle->anchor_max = upright ? Vec2(1, start + length_) : Vec2(start + length_, 1);
    handle->position = handle->stored_size = Vec2(0);
}

/// Returns the value for which the middle of the handle is under the pointer.
float ScrollBar::place_of(const Pointer& pointer) const {
    const Vec2 share = share_of(object(), pointer);
    const float along = direction == Direction::bottom_to_top ? share.y : share.x;
    return length_ < 1 ? (along - length_ / 2) / (1 - length_) : value_;
}

void ScrollBar::pressed(const Pointer& pointer) {
    const float place = place_of(pointer);
    const float reach = length_ < 1 ? length_ / 2 / (1 - length_) : 1;
    const bool on_handle = std::abs(place - value_) <= reach;
    grip_ = on_handle ? value_ - place : 0;
    if (interactable && !on_handle) set_value(place);
}

void ScrollBar::dragged(const Pointer& pointer) {
    if (interactable) set_value(place_of(pointer) + grip_);
}

// ScrollView

void ScrollView::created() {
    if (bar) use_bar(*bar);
}

void ScrollView::use_bar(ScrollBar& follower) {
    bar = follower;
    bar->on_change.add([view = Handle<ScrollView>(this)](float value) {
        if (!view || view->moving_bar_) return;
        view->stop();
        const Vec2 place = view->place();
        view->set_place(view->vertical ? Vec2(place.x, value) : Vec2(value, place.y));
    });
    bar->on_wheel.add([view = Handle<ScrollView>(this)](const Pointer& pointer) {
        if (view) view->wheeled(pointer);
    });
}

void ScrollView::relink(const Clones& clones) {
    clones.follow(content);
    clones.follow(bar);
}

/// Returns by how much the content is larger than the visible part.
Vec2 ScrollView::hidden_size() const {
    if (!content) return Vec2(0);
    const Vec2 window = object().get<Box>()->size();
    return glm::max(content->size() - window, Vec2(0));
}

Vec2 ScrollView::place() const {
    const Vec2 hidden = hidden_size();
    return {hidden.x > 0 ? -content->position.x / hidden.x : 0,
            hidden.y > 0 ? 1 - content->position.y / hidden.y : 1};
}

void ScrollView::set_place(Vec2 place) {
    if (!content) return;
    const Vec2 hidden = hidden_size();
    place = glm::clamp(place, Vec2(0), Vec2(1));
    // The content is anchored to the upper left corner.
    if (horizontal) {
        content->anchor_min.x = content->anchor_max.x = content->pivot.x = 0;
        content->position.x = -place.x * hidden.x;
    }
    if (vertical) {
        content->anchor_min.y = content->anchor_max.y = content->pivot.y = 1;
        content->position.y = (1 - place.y) * hidden.y;
    }
    tell();
}

void ScrollView::tell() {
    const Vec2 now = place();
    if (now == told_) return;
    told_ = now;
    on_change.call(now);
}

void ScrollView::move(Vec2 distance) {
    const Vec2 hidden = hidden_size();
    const Vec2 share(hidden.x > 0 ? distance.x / hidden.x : 0,
                     hidden.y > 0 ? distance.y / hidden.y : 0);
    set_place(place() - share);
}

Vec2 ScrollView::follows(Vec2 way) const {
    const Vec2 hidden = hidden_size();
    return {horizontal && hidden.x > 0 ? way.x : 0, vertical && hidden.y > 0 ? way.y : 0};
}

void ScrollView::drag_began(const Pointer&) {
    dragging_ = true;
    stop();
    on_drag.call(true);
}

void ScrollView::dragged(const Pointer& pointer) {
    moved_ += pointer.moved;
    move(pointer.moved);
}

void ScrollView::drag_ended(const Pointer&) {
    dragging_ = false;
    on_drag.call(false);
}

/// Ends a drag, because a hidden view isn't notified when the finger is lifted.
void ScrollView::hidden() {
    if (!dragging_) return;
    stop();
    dragging_ = false;
    on_drag.call(false);
}

void ScrollView::wheeled(const Pointer& pointer) {
    constexpr float kNotch = 60;
    stop();
    move({0, -pointer.wheel * kNotch});
}

void ScrollView::animate() {
    const float seconds = scene().clock.real_delta;
    if (dragging_ && seconds > 0) {
        velocity_ = glm::mix(velocity_, moved_ / seconds, std::min(1.0f, seconds * 20));
    } else if (velocity_ != Vec2(0)) {
        velocity_ *= std::pow(deceleration, seconds);
        const Vec2 before = place();
        move(velocity_ * seconds);
        if (glm::length(velocity_) < 1 || place() == before) stop();
    }
    moved_ = Vec2(0);
    if (!content) return;
    set_place(place());  // the size of the content may have changed
    if (!bar) return;
    const int side = vertical ? 1 : 0;
    const float window = object().get<Box>()->size()[side], whole = content->size()[side];
    bar->set_length(whole > 0 ? window / whole : 1);
    moving_bar_ = true;
    bar->set_value(place()[side]);
    moving_bar_ = false;
    if (bar_hides) bar->object().set_active(hidden_size()[side] > 0);
}

// Slider

void Slider::relink(const Clones& clones) {
    clones.follow(handle);
    clones.follow(fill);
}

bool Slider::set_value(float value, bool tell) {
    if (whole) value = std::round(value);
    value = std::clamp(value, low, high);
    if (value == value_) return false;
    value_ = value;
    show();
    if (tell) on_change.call(value);
    return true;
}

float Slider::value_at(const Pointer& pointer) const {
    return low + (high - low) * share_of(object(), pointer).x;
}

void Slider::pressed(const Pointer& pointer) {
    before_ = value_;
    held_ = true;
    if (interactable && !set_value(value_at(pointer))) on_change.call(value_);
}

void Slider::let_go() {
    if (std::exchange(held_, false)) on_release.call();
}

void Slider::drawn_away(const Pointer& pointer) {
    if (held_) set_value(before_);
    released(pointer);
}

void Slider::dragged(const Pointer& pointer) {
    if (interactable && held_) set_value(value_at(pointer));
}

void Slider::show() {
    const float share = high > low ? (value_ - low) / (high - low) : 0;
    if (fill) fill->filled = share;
    if (handle) handle->anchor_min.x = handle->anchor_max.x = share;
}

}  // namespace rt::ui
