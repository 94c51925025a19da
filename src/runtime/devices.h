#pragma once

#include <array>
#include <deque>
#include <string>
#include <string_view>
#include <vector>

#include "runtime/math.h"

namespace rt {

// clang-format off
enum class Key {
    none, enter, escape, space, tab, backspace, del, insert, home, end, up, down, left, right,
    n0, n1, n2, n3, n4, n5, n6, n7, n8, n9,
    a, b, c, d, e, f, g, h, i, j, k, l, m, n, o, p, q, r, s, t, u, v, w, x, y, z,
    f1, f2, f3, f4, f5, f6, left_shift, right_shift, left_control, right_control,
    pad_period, pad_divide, pad_multiply, pad_minus, pad_plus, pad_enter, pad_equals,
    count
};
enum class PadButton {
    south, east, west, north, left_shoulder, right_shoulder, left_stick, right_stick, start, select,
    up, down, left, right,
    count
};
// clang-format on
enum class TouchPhase { none, began, moved, ended, cancelled, stationary };

/// A key or button in this frame.
struct Press {
    bool held = false;
    bool pressed = false;   ///< went down in this frame
    bool released = false;  ///< went up in this frame; both are set by a press shorter than a frame
};

struct Touch {
    int slot = 0;  ///< the same for one finger from its beginning to its end
    TouchPhase phase = TouchPhase::none;
    Vec2 position{0};
    int taps = 0;
};

/// One thing that a device reported.
struct DeviceEvent {
    // clang-format off
    enum class Kind {
        key, pad_button, stick,            ///< code; down; position = the left stick from -1 to 1, up positive
        pointer, mouse_button, wheel,      ///< position; code = 1 right, 2 middle; down; position.y = notches up
        touch,                             ///< code = slot; phase; position
        text, composing,                   ///< text = what was typed, or what the input method shows
        plugged,                           ///< code = Device; down = there
    };
    // clang-format on
    enum Device { keyboard, pad, mouse, touchscreen };

    Kind kind = Kind::key;
    int code = 0;
    bool down = false;
    TouchPhase phase = TouchPhase::none;
    Vec2 position{0};
    std::string text{};
};

/// Keys and buttons by name: "enter", "a", "7", "left_shift", "south". `Key::none` and
/// `PadButton::count` when there is none of this name.
Key key_named(std::string_view name);
PadButton pad_button_named(std::string_view name);

/// An event as a line of text, and back. Throws std::runtime_error when the line is no event.
std::string text_of_event(const DeviceEvent& event);
DeviceEvent event_of_text(const std::string& line);

/// A frame hears one press and what came before it. What follows is meant for what that has done:
/// behind a slow picture nobody confirms before the arrow, or clicks where the mouse is by now. Who
/// pressed on and on while nothing moved has pressed once.
std::vector<DeviceEvent> next_press(std::deque<DeviceEvent>& waiting);

/// Keyboard, mouse, touchscreen and one pad as they stand in this frame. Places are pixels from the
/// bottom left.
class Devices {
  public:
    static constexpr std::size_t kMostTouches = 30;

    bool has(DeviceEvent::Device device) const { return there_[device]; }
    const Press& key(Key key) const { return keys_[static_cast<std::size_t>(key)]; }
    const Press& button(PadButton button) const {
        return buttons_[static_cast<std::size_t>(button)];
    }
    Vec2 stick() const { return stick_; }
    /// The pad was used last, not the keyboard.
    bool pad_in_hand() const { return pad_in_hand_; }
    /// A key has gone down since the start: there is a keyboard, also beside a touchscreen.
    bool keyboard_used() const { return keyboard_used_; }
    Vec2 pointer() const { return pointer_; }
    const Press& left_button() const { return mouse_buttons_[0]; }
    const Press& right_button() const { return mouse_buttons_[1]; }
    const Press& middle_button() const { return mouse_buttons_[2]; }
    float wheel() const { return wheel_; }
    /// At most `kMostTouches`, in the order in which they began; an ended one stays for one frame.
    const std::vector<Touch>& touches() const { return touches_; }
    /// What was typed in this frame, and what the input method has not finished yet; UTF-8.
    const std::string& typed() const { return typed_; }
    const std::string& composing() const { return composing_; }

    /// Starts a frame: what was pressed becomes held, what ended is gone.
    void begin_frame();
    void feed(const DeviceEvent& event);
    /// What went down in this frame is heard here alone: nobody else learns of it, nor that it goes
    /// up. True when there was anything. Arrows don't count.
    bool take_presses();
    /// Everything is let go, as when the window loses the focus.
    void release_all();

  private:
    void touch(const DeviceEvent& event);

    std::array<bool, 4> there_{true, false, true, false};
    std::array<Press, static_cast<std::size_t>(Key::count)> keys_{};
    std::array<Press, static_cast<std::size_t>(PadButton::count)> buttons_{};
    Vec2 stick_{0};
    bool pad_in_hand_ = false;
    bool keyboard_used_ = false;
    Vec2 pointer_{0};
    std::array<Press, 3> mouse_buttons_{};
    float wheel_ = 0;
    std::vector<Touch> touches_;
    std::string typed_;
    std::string composing_;
};

}  // namespace rt
