/*
 * Turns presses, drags and wheel movement into scroll positions and slider values. A view stores
 * no scroll position: it derives it from where the content box lies, and its own scrolling goes
 * through `set_scroll_position`, which clamps, moves the content and notifies. View and bar drive
 * each other: the bar's `on_change` scrolls the view, and `animate` writes the position back to
 * the bar under a flag that breaks the loop. Drags only add up distances; `animate` turns them
 * into the velocity with which the view coasts later.
 */
#include "runtime/ui/scroll.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace rt::ui {
namespace {

/// Returns a pointer's position in an object's box, as fractions from the lower left.
Vec2 relative_position(const Object& object, const Pointer& pointer) {
    // The rectangle is in the object's own coordinates, so the pointer is converted first. A
    // pointer outside the box gives fractions below 0 or above 1, which callers have to clamp.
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

void ScrollBar::set_handle_length(float length) {
    constexpr float kMinLength = 32;  // minimum length for use with a finger
    const Vec2 size = object().get<Box>()->size();
    const float track_length = direction == Direction::bottom_to_top ? size.y : size.x;
    // On a track of 200 units, a length of 0.05 would be 10 units and is raised to 32 / 200 =
    // 0.16. A length of 0 stays 0.
    if (length > 0 && track_length > kMinLength)
        length = std::max(length, kMinLength / track_length);
    handle_length_ = std::clamp(length, 0.0f, 1.0f);
    place_handle();
}

void ScrollBar::place_handle() {
    if (!handle) return;
    // The value covers only the part of the track that the handle leaves free: value 0.5 with
    // length 0.25 puts the handle from 0.375 to 0.625.
    const float start = value_ * (1 - handle_length_);
    const bool is_vertical = direction == Direction::bottom_to_top;
    handle->anchor_min = is_vertical ? Vec2(0, start) : Vec2(start, 0);
    handle->anchor_max =
        is_vertical ? Vec2(1, start + handle_length_) : Vec2(start + handle_length_, 1);
    handle->position = handle->size_offset = Vec2(0);
}

/// Returns the position of the pointer on the track, from 0 to 1.
float ScrollBar::track_position(const Pointer& pointer) const {
    const Vec2 position = relative_position(object(), pointer);
    return direction == Direction::bottom_to_top ? position.y : position.x;
}

/// Returns the value for which the middle of the handle is under the pointer.
float ScrollBar::value_at(const Pointer& pointer) const {
    const float handle_start = track_position(pointer) - handle_length_ / 2;
    // The inverse of `place_handle`. A handle that fills the track can't move, so the value stays
    // and nothing is divided by 0.
    return handle_length_ < 1 ? handle_start / (1 - handle_length_) : value_;
}

void ScrollBar::handle_press(const Pointer& pointer) {
    const float value = value_at(pointer);
    const float handle_middle = value_ * (1 - handle_length_) + handle_length_ / 2;
    const bool on_handle = std::abs(track_position(pointer) - handle_middle) <= handle_length_ / 2;
    // With value 0.5 and length 0.25, a press at 0.6 corresponds to 0.633, so the offset is -0.133
    // and a drag that hasn't moved yet still yields 0.5.
    grab_offset_ = on_handle ? value_ - value : 0;
    if (interactable && !on_handle) set_value(value);
}

void ScrollBar::handle_drag(const Pointer& pointer) {
    if (interactable) set_value(value_at(pointer) + grab_offset_);
}

// ScrollView

void ScrollView::on_created() {
    if (scroll_bar) attach_bar(*scroll_bar);
}

void ScrollView::attach_bar(ScrollBar& new_bar) {
    scroll_bar = new_bar;
    // The listeners belong to the bar, which may outlive the view, so they hold a handle and check
    // it. Moving the bar also stops coasting, which would otherwise pull the view away again.
    scroll_bar->on_change.add([view = Handle<ScrollView>(this)](float value) {
        if (!view || view->is_updating_bar_) return;
        view->stop();
        const Vec2 position = view->scroll_position();
        view->set_scroll_position(view->vertical ? Vec2(position.x, value)
                                                 : Vec2(value, position.y));
    });
    scroll_bar->on_wheel.add([view = Handle<ScrollView>(this)](const Pointer& pointer) {
        if (view) view->handle_wheel(pointer);
    });
}

void ScrollView::relink(const CloneMap& clones) {
    clones.remap(content);
    clones.remap(scroll_bar);
}

/// Returns by how much the content is larger than the visible part.
Vec2 ScrollView::scroll_range() const {
    if (!content) return Vec2(0);
    const Vec2 view_size = object().get<Box>()->size();
    return glm::max(content->size() - view_size, Vec2(0));
}

Vec2 ScrollView::scroll_position() const {
    // Without content the range is 0, so the content isn't accessed below. With a range of 600,
    // content moved up by 150 gives y = 0.75.
    const Vec2 range = scroll_range();
    return {range.x > 0 ? -content->position.x / range.x : 0,
            range.y > 0 ? 1 - content->position.y / range.y : 1};
}

void ScrollView::set_scroll_position(Vec2 position) {
    if (!content) return;
    const Vec2 range = scroll_range();
    position = glm::clamp(position, Vec2(0), Vec2(1));
    // The content is anchored to the upper left corner.
    if (horizontal) {
        content->anchor_min.x = content->anchor_max.x = content->pivot.x = 0;
        content->position.x = -position.x * range.x;
    }
    if (vertical) {
        content->anchor_min.y = content->anchor_max.y = content->pivot.y = 1;
        content->position.y = (1 - position.y) * range.y;
    }
    notify_change();
}

void ScrollView::notify_change() {
    const Vec2 position = scroll_position();
    if (position == notified_position_) return;
    // Stored before the call, so that a listener that sets the same position again doesn't cause
    // another call. The initial -1 lies outside the valid range, so the first position is reported
    // too.
    notified_position_ = position;
    on_change.call(position);
}

void ScrollView::scroll_by(Vec2 distance) {
    const Vec2 range = scroll_range();
    const Vec2 fraction(range.x > 0 ? distance.x / range.x : 0,
                        range.y > 0 ? distance.y / range.y : 0);
    // Subtracted because content that moves right or up reveals what lies further left or down,
    // where the fractions are smaller.
    set_scroll_position(scroll_position() - fraction);
}

Vec2 ScrollView::possible_drag(Vec2 distance) const {
    const Vec2 range = scroll_range();
    return {horizontal && range.x > 0 ? distance.x : 0, vertical && range.y > 0 ? distance.y : 0};
}

void ScrollView::handle_drag_start(const Pointer&) {
    is_dragging_ = true;
    stop();
    on_drag.call(true);
}

void ScrollView::handle_drag(const Pointer& pointer) {
    dragged_distance_ += pointer.movement;
    scroll_by(pointer.movement);
}

void ScrollView::handle_drag_end(const Pointer&) {
    is_dragging_ = false;
    on_drag.call(false);
}

/// Ends a drag, because a hidden view isn't notified when the finger is lifted.
void ScrollView::on_hidden() {
    if (!is_dragging_) return;
    stop();
    is_dragging_ = false;
    on_drag.call(false);
}

void ScrollView::handle_wheel(const Pointer& pointer) {
    constexpr float kNotchDistance = 60;
    stop();
    scroll_by({0, -pointer.wheel * kNotchDistance});
}

void ScrollView::animate() {
    const float seconds = scene().clock.real_delta;
    // A finger that rests adds no distance, so the velocity fades during the drag and lifting the
    // finger then causes no fling.
    if (is_dragging_ && seconds > 0) {
        // The velocity follows the finger's speed with a short delay.
        constexpr float kFollowRate = 20;
        velocity_ =
            glm::mix(velocity_, dragged_distance_ / seconds, std::min(1.0f, seconds * kFollowRate));
    } else if (velocity_ != Vec2(0)) {
        // The power makes the slowdown independent of the frame rate: at 0.135, a speed of 1000 is
        // 135 after one second, in however many frames.
        velocity_ *= std::pow(deceleration, seconds);
        const Vec2 before = scroll_position();
        scroll_by(velocity_ * seconds);
        // An unchanged position means that the content has reached an end.
        if (glm::length(velocity_) < 1 || scroll_position() == before) stop();
    }
    dragged_distance_ = Vec2(0);
    if (!content) return;
    // If the range shrinks from 600 to 300 while the content is at 450, the position becomes -0.5,
    // is clamped to 0 and moves the content to 300.
    set_scroll_position(scroll_position());  // the size of the content may have changed
    if (scroll_bar) update_bar();
}

void ScrollView::update_bar() {
    const int axis = vertical ? 1 : 0;
    const float view_length = object().get<Box>()->size()[axis],
                content_length = content->size()[axis];
    scroll_bar->set_handle_length(content_length > 0 ? view_length / content_length : 1);
    // Without the flag, the bar's listener would treat this change as the user's and stop the
    // coasting.
    is_updating_bar_ = true;
    scroll_bar->set_value(scroll_position()[axis]);
    is_updating_bar_ = false;
    if (auto_hides_bar) scroll_bar->object().set_active(scroll_range()[axis] > 0);
}

// Slider

void Slider::relink(const CloneMap& clones) {
    clones.remap(handle);
    clones.remap(fill);
}

bool Slider::set_value(float value, bool should_notify) {
    if (whole_numbers) value = std::round(value);
    // Clamping comes last so that rounding can't leave the range. `min_value` must not exceed
    // `max_value`.
    value = std::clamp(value, min_value, max_value);
    if (value == value_) return false;
    value_ = value;
    update_handle();
    if (should_notify) on_change.call(value);
    return true;
}

float Slider::value_at(const Pointer& pointer) const {
    return min_value + (max_value - min_value) * relative_position(object(), pointer).x;
}

void Slider::handle_press(const Pointer& pointer) {
    value_before_press_ = value_;
    is_pressed_ = true;
    if (!interactable) return;
    const bool has_changed = set_value(value_at(pointer));
    if (!has_changed) on_change.call(value_);  // listeners are notified of every press
}

void Slider::release() {
    // A release, the end of a drag and hiding can all end the same press; clearing the flag first
    // lets only one of them notify.
    const bool was_pressed = std::exchange(is_pressed_, false);
    if (was_pressed) on_release.call();
}

void Slider::handle_press_cancel(const Pointer& pointer) {
    // Restores the value first, so that `on_release` listeners already see the old one.
    if (is_pressed_) set_value(value_before_press_);
    handle_release(pointer);
}

void Slider::handle_drag(const Pointer& pointer) {
    if (interactable && is_pressed_) set_value(value_at(pointer));
}

void Slider::update_handle() {
    const float fraction =
        max_value > min_value ? (value_ - min_value) / (max_value - min_value) : 0;
    if (fill) fill->filled_fraction = fraction;
    if (handle) handle->anchor_min.x = handle->anchor_max.x = fraction;
}

}  // namespace rt::ui
