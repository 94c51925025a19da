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

/// The state of a key or button in this frame.
struct Press {
    bool held = false;
    bool pressed = false;   ///< went down in this frame
    bool released = false;  ///< went up in this frame; a press shorter than a frame sets both
};

struct Touch {
    int slot = 0;  ///< identifies the finger for as long as it touches the screen
    TouchPhase phase = TouchPhase::none;
    Vec2 position{0};
    int taps = 0;
};

/// An event reported by a device. The comment next to each kind lists the fields that it uses.
struct DeviceEvent {
    // clang-format off
    enum class Kind {
        key, pad_button,  ///< code = a `Key` or `PadButton`; down
        stick,            ///< position = the left stick, from -1 to 1, up positive
        pointer,          ///< position
        mouse_button,     ///< code: 0 = left, 1 = right, 2 = middle; down; position
        wheel,            ///< position.y = number of notches, up positive
        touch,            ///< code = slot; phase; position
        text,             ///< text = the typed text
        composing,        ///< text = the text that the input method is still composing
        connection,          ///< code = a `Device`; down = whether it is connected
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

/// Finds a key or button by name: "enter", "a", "7", "left_shift", "south". Returns `Key::none` or
/// `PadButton::count` if the name is unknown.
Key key_named(std::string_view name);
PadButton pad_button_named(std::string_view name);

/// Converts an event to a line of text and back. Throws std::runtime_error if the line is not a
/// valid event.
std::string text_of_event(const DeviceEvent& event);
DeviceEvent parse_event(const std::string& line);

/// Removes the events for one frame from `queue`: all events up to and including the first press
/// or release. Later events wait for the next frame, because the first press may change what they
/// apply to. Otherwise, after a slow frame, a confirmation could be handled before the arrow key
/// that preceded it, and a click could use the current mouse position instead of the one at the
/// time of the click. If more than 8 presses and releases are waiting, the player kept pressing
/// while the game didn't respond: all of them are taken at once and count as one press.
std::vector<DeviceEvent> take_frame_events(std::deque<DeviceEvent>& queue);

/// The state of the keyboard, mouse, touchscreen and one gamepad in this frame. Positions are in
/// pixels from the bottom left.
class Devices {
  public:
    static constexpr std::size_t kMaxTouches = 30;

    bool has(DeviceEvent::Device device) const { return connected_[device]; }
    const Press& key(Key key) const { return keys_[static_cast<std::size_t>(key)]; }
    const Press& button(PadButton button) const {
        return buttons_[static_cast<std::size_t>(button)];
    }
    Vec2 stick() const { return stick_; }
    /// Whether the gamepad was used more recently than the keyboard.
    bool uses_gamepad() const { return uses_gamepad_; }
    /// Whether a key was pressed since the program started. This shows that there is a keyboard,
    /// even if the device has a touchscreen.
    bool keyboard_used() const { return keyboard_used_; }
    Vec2 pointer() const { return pointer_; }
    const Press& left_button() const { return mouse_buttons_[0]; }
    const Press& right_button() const { return mouse_buttons_[1]; }
    const Press& middle_button() const { return mouse_buttons_[2]; }
    float wheel() const { return wheel_; }
    /// Returns up to `kMaxTouches` touches in the order in which they began. An ended touch
    /// remains for one frame.
    const std::vector<Touch>& touches() const { return touches_; }
    /// Return the text typed in this frame, and the text that the input method is still composing.
    /// Both are UTF-8.
    const std::string& typed_text() const { return typed_text_; }
    const std::string& composing_text() const { return composing_text_; }

    /// Starts a frame: resets `pressed` and `released`, and removes touches that have ended.
    void begin_frame();
    void handle_event(const DeviceEvent& event);
    /// Consumes all presses of this frame except arrow keys, so that no other code sees them or
    /// their releases. Returns whether there were any.
    bool consume_presses_except_arrows();
    /// Releases all keys, buttons and touches, for example when the window loses the focus.
    void release_all();

  private:
    void handle_touch(const DeviceEvent& event);

    std::array<bool, 4> connected_{true, false, true, false};
    std::array<Press, static_cast<std::size_t>(Key::count)> keys_{};
    std::array<Press, static_cast<std::size_t>(PadButton::count)> buttons_{};
    Vec2 stick_{0};
    bool uses_gamepad_ = false;
    bool keyboard_used_ = false;
    Vec2 pointer_{0};
    std::array<Press, 3> mouse_buttons_{};
    float wheel_ = 0;
    std::vector<Touch> touches_;
    std::string typed_text_;
    std::string composing_text_;
};

}  // namespace rt
