#include "runtime/ui/pointer.h"

#include <algorithm>

#include "runtime/devices.h"
#include "runtime/machine.h"

namespace rt::ui {
namespace {

/// Distance in canvas units that a pointer can move before a press becomes a drag. It is larger for
/// fingers, because they roll on the screen.
constexpr float kDragDistance = 10, kFingerDragDistance = 24;

bool handles(const Object& object, Touchable::Kind kind) {
    return std::ranges::any_of(object.components(), [&](const auto& component) {
        const auto* touchable = dynamic_cast<const Touchable*>(component.get());
        return touchable && touchable->running() && touchable->handled_events() & kind;
    });
}

/// Returns the nearest object, starting with this one and going up, that handles this kind of
/// pointer event, or null.
Object* find_handler(Object* object, Touchable::Kind kind) {
    while (object && !handles(*object, kind)) object = object->parent();
    return object;
}

/// Returns how far an object can follow a pointer that drags it by `distance`.
float drag_distance(const Object& object, Vec2 distance) {
    float farthest = 0;
    for (const auto& component : object.components()) {
        const auto* touchable = dynamic_cast<const Touchable*>(component.get());
        if (touchable && touchable->running() && touchable->handled_events() & Touchable::kDrags)
            farthest = std::max(farthest, glm::length(touchable->possible_drag(distance)));
    }
    return farthest;
}

/// Notifies all components of an object that handle this kind of event. Any of them may remove
/// itself or others during the call.
void notify(const Handle<Object>& object, Touchable::Kind kind,
            void (Touchable::*event)(const Pointer&), const Pointer& pointer) {
    if (!object) return;
    std::vector<Handle<Touchable>> touchables;
    for (const auto& component : object->components()) {
        auto* touchable = dynamic_cast<Touchable*>(component.get());
        if (touchable && touchable->handled_events() & kind) touchables.emplace_back(touchable);
    }
    for (const auto& touchable : touchables) {
        if (touchable && touchable->running()) (touchable.get()->*event)(pointer);
    }
}

struct PointerHit {
    Object* object = nullptr;  ///< the object under the pixel, or null if it takes no input
    Canvas* canvas = nullptr;  ///< its canvas, or null if there is no object
    Vec2 point{0};             ///< the position on that canvas
};

PointerHit find_hit(const Scene& scene, Vec2 pixel) {
    std::vector<Canvas*> canvases = scene.running_components<Canvas>();
    std::erase_if(canvases, [](const Canvas* canvas) {
        return !canvas->camera || !canvas->camera->running();
    });
    std::ranges::stable_sort(canvases, std::ranges::greater{},
                             [](const Canvas* canvas) { return canvas->camera->depth; });
    for (Canvas* canvas : canvases) {
        const Vec2 point = canvas->pixel_to_canvas(pixel);
        const Canvas::Hit hit = canvas->hit_test(point);
        if (hit.object) return {hit.accepts_input ? hit.object : nullptr, canvas, point};
    }
    return {};
}

}  // namespace

void Touchable::on_shown() { shown_time_ = scene().clock.real_now; }

void Pointers::update() {
    const Devices* input = devices;
    if (!input && scene().machine) input = &scene().machine->devices;
    if (!input) return;
    for (const Touch& touch : input->touches()) {
        const bool has_ended =
            touch.phase == TouchPhase::ended || touch.phase == TouchPhase::cancelled;
        // A tap can begin and end within one frame.
        const bool is_new = std::ranges::none_of(
            tracks_, [&](const Track& t) { return t.pointer.id == touch.slot && t.is_down; });
        if (has_ended && is_new)
            update_track({.id = touch.slot, .pixel = touch.position, .is_down = true});
        update_track({.id = touch.slot,
                      .pixel = touch.position,
                      .is_down = !has_ended,
                      .is_removed = has_ended});
    }
    const Press& button = input->left_button();
    if (button.pressed && !button.held)
        update_track({.id = Pointer::kMouse, .pixel = input->pointer(), .is_down = true});
    // A mouse that hasn't been used yet is ignored.
    const bool is_mouse_unused =
        input->pointer() == Vec2(0) && !button.held && input->wheel() == 0 &&
        std::ranges::none_of(tracks_,
                             [](const Track& t) { return t.pointer.id == Pointer::kMouse; });
    if (!is_mouse_unused) {
        update_track({.id = Pointer::kMouse,
                      .pixel = input->pointer(),
                      .is_down = button.held,
                      .wheel = input->wheel()});
    }
    std::erase_if(tracks_,
                  [](const Track& t) { return t.pointer.id != Pointer::kMouse && !t.is_down; });
    replay_early_tap();
}

/// Repeats a tap that came while a page was opening and took no input. Waits until the page takes
/// input, but not longer than `kMaxWaitSeconds`. Objects that appeared after the tap don't receive
/// it.
void Pointers::replay_early_tap() {
    constexpr int kSimulatedSlot = 1000;  // a slot that no finger uses
    constexpr double kMaxWaitSeconds = 0.5;
    if (!early_tap_) return;
    const auto [pixel, time] = *early_tap_;
    const Object* hit = find_hit(scene(), pixel).object;  // null while it takes no input
    const auto* touched = hit ? hit->above<Touchable>() : nullptr;
    const bool can_replay = touched && touched->shown_time() <= time;
    const bool is_expired = scene().clock.real_now - time > kMaxWaitSeconds;
    if (can_replay || is_expired) early_tap_.reset();
    if (!can_replay) return;
    update_track({.id = kSimulatedSlot, .pixel = pixel, .is_down = true});
    update_track({.id = kSimulatedSlot, .pixel = pixel, .is_removed = true});
}

Pointers::Track& Pointers::track(int id) {
    for (Track& existing : tracks_) {
        if (existing.pointer.id == id) return existing;
    }
    tracks_.emplace_back();
    tracks_.back().pointer.id = id;
    return tracks_.back();
}

/// Moves a pointer to a pixel. Returns the object under it, or null.
Object* Pointers::move_pointer(Track& track, Vec2 pixel) {
    Pointer& pointer = track.pointer;
    const Vec2 before = pointer.point;
    const PointerHit hit =
        find_hit(scene(), is_nearly_still(track, pixel) ? track.start_pixel : pixel);
    pointer.canvas = hit.canvas;
    if (hit.canvas) pointer.point = hit.point;
    // During a press or drag, positions are relative to the canvas where it began.
    const bool is_in_use = track.is_down && (track.press_target || track.drag_target);
    if (is_in_use || !hit.canvas) {
        pointer.canvas = track.canvas.get();
        if (pointer.canvas) pointer.point = pointer.canvas->pixel_to_canvas(pixel);
    }
    track.canvas = pointer.canvas;
    pointer.movement = track.is_down ? pointer.point - before : Vec2(0);
    return hit.object;
}

void Pointers::update_track(const DeviceState& state) {
    Track& track = this->track(state.id);
    Pointer& pointer = track.pointer;
    Object* hit = move_pointer(track, state.pixel);
    pointer.wheel = state.wheel;

    update_hover(track, hit);
    if (state.is_down && !track.is_down) press(track, hit, state.pixel);
    if (track.is_down) update_drag(track);
    if (!state.is_down && track.is_down) release(track, hit);
    track.is_down = state.is_down;
    if (state.is_removed) update_hover(track, nullptr);
    if (state.wheel != 0) {
        notify(find_handler(hit, Touchable::kWheel), Touchable::kWheel, &Touchable::handle_wheel,
               pointer);
    }
}

/// Whether a finger has hardly moved since it touched the screen. Its original position is then
/// used to find the object under it.
bool Pointers::is_nearly_still(const Track& track, Vec2 pixel) const {
    return track.pointer.id != Pointer::kMouse && track.is_down && !track.is_dragging &&
           track.canvas &&
           glm::distance(track.canvas->pixel_to_canvas(pixel), track.start) < kFingerDragDistance;
}

/// Calls `handle_leave` for objects that are no longer under the pointer, and `handle_enter` for
/// those that it has just reached.
void Pointers::update_hover(Track& track, Object* hit) {
    std::vector<Handle<Object>> hovered;
    for (Object* object = hit; object; object = object->parent()) {
        if (handles(*object, Touchable::kPresses)) hovered.emplace_back(object);
    }
    const std::vector<Handle<Object>> before = std::exchange(track.hovered, hovered);
    const Pointer pointer = track.pointer;
    for (const auto& object : before) {
        if (std::ranges::find(hovered, object) == hovered.end()) {
            notify(object, Touchable::kPresses, &Touchable::handle_leave, pointer);
        }
    }
    for (const auto& object : hovered) {
        if (std::ranges::find(before, object) == before.end()) {
            notify(object, Touchable::kPresses, &Touchable::handle_enter, pointer);
        }
    }
}

/// Whether the player intended to press the object that was hit. The second half of a double click
/// is meant for the object that was there at the first half, not for an object that has appeared or
/// was uncovered since: the player can't have read it yet.
bool Pointers::is_intended(const Object* hit, Vec2 pixel) const {
    const auto* touched = hit ? hit->above<Touchable>() : nullptr;
    if (!touched || !is_near_last_press(pixel)) return true;
    constexpr double kDoubleClickSeconds = 0.4;
    const double now = scene().clock.real_now, shown_time = touched->shown_time();
    const bool has_appeared = shown_time >= last_press_.time;
    if (has_appeared) return now - shown_time > kReadingSeconds;
    // If the object of the last press has disappeared, it may have covered this one.
    const Touchable* before = last_press_.touched.get();
    const bool was_uncovered = last_press_.hit_object && !(before && before->running());
    if (was_uncovered) return now - last_press_.time > kDoubleClickSeconds;
    return true;
}

bool Pointers::is_near_last_press(Vec2 pixel) const {
    constexpr float kSamePointDistance = 0.06f;  // fraction of the image height
    return glm::distance(pixel, last_press_.pixel) <=
           kSamePointDistance * scene().framebuffer_size.y;
}

void Pointers::press(Track& track, Object* hit, Vec2 pixel) {
    const bool is_intended_press = is_intended(hit, pixel);
    const double now = scene().clock.real_now;
    // Don't treat the second half of a double click as an early tap. It was meant for the object
    // that the first half pressed, and that object may have closed since.
    const bool is_double_click =
        now - last_press_.time < 2 * kReadingSeconds && is_near_last_press(pixel);
    if (!is_double_click || hit) early_tap_.reset();
    if (is_intended_press) {
        const auto* touched = hit ? hit->above<Touchable>() : nullptr;
        last_press_ = {{pixel, now}, touched, touched != nullptr};
    }
    track.start = track.pointer.point;
    track.start_pixel = pixel;
    track.press_target = is_intended_press ? find_handler(hit, Touchable::kPresses) : nullptr;
    track.click_target = is_intended_press ? find_handler(hit, Touchable::kClicks) : nullptr;
    track.drag_target = find_handler(hit, Touchable::kDrags);
    track.is_dragging = false;
    // Nothing takes input here yet (see `replay_early_tap`).
    const bool is_early =
        is_intended_press && !is_double_click && !track.press_target && !track.click_target;
    track.early_press_time = is_early ? now : -1;
    notify(track.press_target, Touchable::kPresses, &Touchable::handle_press, track.pointer);
}

/// Returns the object that the pointer has started to drag: the innermost one that can move in the
/// pointer's direction. The pointer has to move by at least `kFingerDragDistance` first.
/// `kDragDistance` is enough for the object that was pressed and, with a mouse, for the innermost
/// draggable object under the pointer.
Object* Pointers::find_dragged(const Track& track) const {
    const Vec2 distance = track.pointer.point - track.start;
    for (Object* object = track.drag_target.get(); object; object = object->parent()) {
        const bool is_innermost = track.drag_target.get() == object;
        const bool starts_early = (is_innermost && track.pointer.id == Pointer::kMouse) ||
                                  track.press_target.get() == object;
        const float min_distance = starts_early ? kDragDistance : kFingerDragDistance;
        if (drag_distance(*object, distance) >= min_distance) return object;
    }
    return nullptr;
}

void Pointers::update_drag(Track& track) {
    if (!track.drag_target || track.pointer.movement == Vec2(0)) return;
    if (!track.is_dragging) {
        Object* drag_target = find_dragged(track);
        if (!drag_target) return;
        track.drag_target = drag_target;
        track.is_dragging = true;
        // Dragging an object cancels the press on an object on top of it.
        if (track.press_target != track.drag_target) {
            notify(track.press_target, Touchable::kPresses, &Touchable::handle_press_cancel,
                   track.pointer);
            track.press_target = nullptr;
        }
        track.click_target = nullptr;
        notify(track.drag_target, Touchable::kDrags, &Touchable::handle_drag_start, track.pointer);
    }
    notify(track.drag_target, Touchable::kDrags, &Touchable::handle_drag, track.pointer);
}

void Pointers::release(Track& track, Object* hit) {
    const Pointer pointer = track.pointer;
    const Handle<Object> press_target = std::exchange(track.press_target, nullptr);
    const Handle<Object> click_target = std::exchange(track.click_target, nullptr);
    const Handle<Object> drag_target = std::exchange(track.drag_target, nullptr);
    notify(press_target, Touchable::kPresses, &Touchable::handle_release, pointer);
    if (click_target && click_target.get() == find_handler(hit, Touchable::kClicks)) {
        notify(click_target, Touchable::kClicks, &Touchable::handle_click, pointer);
    }
    if (track.is_dragging)
        notify(drag_target, Touchable::kDrags, &Touchable::handle_drag_end, pointer);
    if (track.early_press_time >= 0 && !track.is_dragging)
        early_tap_ = {track.start_pixel, track.early_press_time};
    track.is_dragging = false;
}

}  // namespace rt::ui
