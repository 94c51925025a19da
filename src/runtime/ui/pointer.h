#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "runtime/ui/canvas.h"

namespace rt {
class Devices;
}  // namespace rt

namespace rt::ui {

/// Seconds that a player needs to read what a new window asks. A press that comes sooner wasn't
/// meant for it.
inline constexpr double kTimeToRead = 0.3;

/// A finger, or the mouse, on the interface.
struct Pointer {
    int id = -1;      ///< the touch's slot; −1 for the mouse
    Vec2 point{0};    ///< on the canvas
    Vec2 moved{0};    ///< on the canvas, since the frame before
    float wheel = 0;  ///< notches up
    Canvas* canvas = nullptr;
};

/// A component that reacts to pointers on its object, or on anything below it that doesn't react to
/// the same kind itself. If an object has several such components, all of them are told.
class Touchable : public Component {
  public:
    enum Kind : unsigned { kPresses = 1, kClicks = 2, kDrags = 4, kWheel = 8 };

    virtual unsigned takes() const = 0;

    // kPresses. After `pressed`, a component gets `released` when the pointer is let go, wherever
    // that is, or `drawn_away` when the pointer begins to drag something else: then the press
    // wasn't meant.
    virtual void pressed(const Pointer&) {}
    virtual void released(const Pointer&) {}
    virtual void drawn_away(const Pointer& pointer) { released(pointer); }
    virtual void entered(const Pointer&) {}
    virtual void left(const Pointer&) {}
    // kClicks: pressed and let go on the same object.
    virtual void clicked(const Pointer&) {}
    // kDrags
    /// The part of a pointer's way that this component can follow when it is dragged. If it can't
    /// follow at all, an object above it is dragged, or the press goes on.
    virtual Vec2 follows(Vec2 way) const { return way; }
    virtual void drag_began(const Pointer&) {}
    virtual void dragged(const Pointer&) {}
    virtual void drag_ended(const Pointer&) {}
    // kWheel
    virtual void wheeled(const Pointer&) {}

    /// When it was last shown, in `Clock::real_now`.
    double shown_since() const { return shown_since_; }

  protected:
    Touchable() = default;
    Touchable(const Touchable& other) = default;
    void shown() override;

  private:
    double shown_since_ = 0;
};

/// Calls functions when a pointer presses its object, lets it go or leaves it, for screens that
/// need no full control such as a button.
class PointerEvents : public Touchable {
  public:
    PointerEvents() = default;
    PointerEvents(const PointerEvents& other)
        : Touchable(other) {}  // a copy starts without functions

    std::function<void()> on_down, on_up, on_exit;

    unsigned takes() const override { return kPresses; }
    void pressed(const Pointer&) override { call(on_down); }
    void released(const Pointer&) override { call(on_up); }
    void left(const Pointer&) override { call(on_exit); }

  protected:
    void hidden() override { call(on_exit); }  // the pointer that holds it is let go elsewhere

  private:
    /// A copy: the function may remove itself.
    static void call(std::function<void()> function) {
        if (function) function();
    }
};

/// Passes touches and the mouse on to the canvases of its scene. A scene needs only one of these.
class Pointers : public Component {
  public:
    /// Used instead of the devices of the scene's machine.
    const Devices* devices = nullptr;

    /// The pixel of the last press.
    Vec2 last_press() const { return last_press_.pixel; }

  protected:
    void update() override;
    int update_order() const override { return -500; }

  private:
    /// One pointer from its first touch to its last.
    struct Track {
        Pointer pointer;
        Handle<Canvas> canvas;  ///< on which it was last seen
        bool down = false;
        Vec2 start{0}, start_pixel{0};
        std::vector<Handle<Object>> under;  ///< objects under it that take presses, innermost first
        Handle<Object> press, click, drag;
        bool dragging = false;
        double early_since = -1;  ///< when it pressed where nothing took it; else -1
    };

    Track& track(int id);
    void follow(int id, Vec2 pixel, bool down, bool gone, float wheel);
    bool slips(const Track& track, Vec2 pixel) const;
    void hover(Track& track, Object* hit);
    bool is_meant(const Object* hit, Vec2 pixel) const;
    bool near_last_press(Vec2 pixel) const;
    void press(Track& track, Object* hit, Vec2 pixel);
    Object* what_follows(const Track& track) const;
    void move(Track& track);
    void release(Track& track, Object* hit);
    void hear_early_tap();

    std::vector<Track> tracks_;
    struct Moment {
        Vec2 pixel{0};
        double time = 0;
    };
    struct LastPress : Moment {
        Handle<const Touchable> touched;
        bool found = false;  ///< it hit something, which may be gone by now
    } last_press_;           ///< of any pointer, unless it came too early
    /// A tap on something that was visible but didn't take input yet.
    std::optional<Moment> early_tap_;
};

}  // namespace rt::ui
