#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "runtime/ui/canvas.h"

namespace rt {
class Devices;
}  // namespace rt

namespace rt::ui {

/// Time in seconds that a player needs to read a newly opened window. A press before that can't
/// have been meant for the window.
inline constexpr double kReadingSeconds = 0.3;

/// A finger or the mouse on the interface.
struct Pointer {
    static constexpr int kMouse = -1;

    int id = kMouse;   ///< slot of the touch, or `kMouse`
    Vec2 point{0};     ///< position on the canvas
    Vec2 movement{0};  ///< distance moved on the canvas since the previous frame, if pressed
    float wheel = 0;   ///< in notches; up is positive
    Canvas* canvas = nullptr;
};

/// A component that reacts to pointers on its object. It also reacts to pointers on objects below,
/// unless they handle the same kind of event themselves. If an object has several such components,
/// all of them are notified.
class Touchable : public Component {
  public:
    enum Kind : unsigned { kPresses = 1, kClicks = 2, kDrags = 4, kWheel = 8 };

    virtual unsigned handled_events() const = 0;

    // kPresses: after `handle_press`, a component receives `handle_release` when the pointer is
    // released anywhere. If the pointer starts to drag a different object, it receives
    // `handle_press_cancel` instead, because the press wasn't intended.
    virtual void handle_press(const Pointer&) {}
    virtual void handle_release(const Pointer&) {}
    virtual void handle_press_cancel(const Pointer& pointer) { handle_release(pointer); }
    virtual void handle_enter(const Pointer&) {}
    virtual void handle_leave(const Pointer&) {}
    // kClicks: the pointer was pressed and released on the same object.
    virtual void handle_click(const Pointer&) {}
    // kDrags
    /// Returns the part of the movement `distance` that this component can follow when it is
    /// dragged. If it can't follow at all, an object above it is dragged instead, or the press
    /// continues.
    virtual Vec2 possible_drag(Vec2 distance) const { return distance; }
    virtual void handle_drag_start(const Pointer&) {}
    virtual void handle_drag(const Pointer&) {}
    virtual void handle_drag_end(const Pointer&) {}
    // kWheel
    virtual void handle_wheel(const Pointer&) {}

    /// Returns when the component was last shown, as a value of `Clock::real_now`.
    double shown_time() const { return shown_time_; }

  protected:
    Touchable() = default;
    Touchable(const Touchable& other) = default;
    void on_shown() override;

  private:
    double shown_time_ = 0;
};

/// Calls functions when a pointer presses, releases or leaves its object. For screens that don't
/// need a full control such as a button.
class PointerEvents : public Touchable {
  public:
    PointerEvents() = default;
    PointerEvents(const PointerEvents& other) : Touchable(other) {}  // the copy has no functions

    std::function<void()> on_down, on_up, on_exit;

    unsigned handled_events() const override { return kPresses; }
    void handle_press(const Pointer&) override { call(on_down); }
    void handle_release(const Pointer&) override { call(on_up); }
    void handle_leave(const Pointer&) override { call(on_exit); }

  protected:
    void on_hidden() override { call(on_exit); }  // a hidden object doesn't receive `handle_leave`

  private:
    /// `function` is a copy, because the function may remove itself.
    static void call(std::function<void()> function) {
        if (function) function();
    }
};

/// Passes touch and mouse input to the canvases of its scene. A scene needs only one of these.
class Pointers : public Component {
  public:
    /// If set, input is read from these devices instead of those of the window that shows the
    /// scene.
    const Devices* devices = nullptr;

    /// Returns the pixel position of the last press.
    Vec2 last_press_pixel() const { return last_press_.pixel; }

  protected:
    void update() override;
    int update_order() const override { return -500; }

  private:
    /// The state of a pointer. For a finger, it lasts from touching the screen to letting go.
    struct Track {
        Pointer pointer;
        Handle<Canvas> canvas;  ///< the canvas on which the pointer was last seen
        bool is_down = false;
        Vec2 start{0}, start_pixel{0};
        /// Objects under the pointer that react to presses, innermost first.
        std::vector<Handle<Object>> hovered;
        Handle<Object> press_target, click_target;
        /// The dragged object or, before the drag starts, the innermost one that could be dragged.
        Handle<Object> drag_target;
        bool is_dragging = false;
        double early_press_time = -1;  ///< time of a press that no object reacted to, or -1
    };

    /// The state of a pointer as its device reports it.
    struct DeviceState {
        int id = Pointer::kMouse;
        Vec2 pixel{0};
        bool is_down = false;
        bool is_removed = false;  ///< a finger that no longer touches the screen
        float wheel = 0;
    };

    Track& track(int id);
    void update_track(const DeviceState& state);
    Object* move_pointer(Track& track, Vec2 pixel);
    bool is_nearly_still(const Track& track, Vec2 pixel) const;
    void update_hover(Track& track, Object* hit);
    bool is_intended(const Object* hit, Vec2 pixel) const;
    bool is_near_last_press(Vec2 pixel) const;
    void press(Track& track, Object* hit, Vec2 pixel);
    Object* find_dragged(const Track& track) const;
    void update_drag(Track& track);
    void release(Track& track, Object* hit);
    void replay_early_tap();

    std::vector<Track> tracks_;
    struct PressPoint {
        Vec2 pixel{0};
        double time = 0;
    };
    struct LastPress : PressPoint {
        Handle<const Touchable> touched;
        bool hit_object = false;  ///< whether the press hit an object, which may no longer exist
    } last_press_;                ///< last press of any pointer, except presses that came too early
    /// A tap on an object that was visible but didn't take input yet.
    std::optional<PressPoint> early_tap_;
};

}  // namespace rt::ui
