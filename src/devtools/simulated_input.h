#pragma once

#include <functional>
#include <optional>
#include <random>
#include <string>

#include "runtime/devices.h"
#include "runtime/math.h"

namespace rt {
class Machine;
}

namespace seirinki {

inline constexpr int kFramesPerMinute = 3600;

/// The input devices that a play can use. `mixed` switches between mouse, keyboard and gamepad.
enum class InputDevice { touch, keys, pad, mixed };
InputDevice input_device_named(const std::string& name);

bool is_arrow(rt::Key key);

/// Sends key presses, gamepad buttons or touches to the machine with human imprecision: presses
/// have varying lengths, touches slip a little, and some presses are repeated.
class SimulatedInput {
  public:
    using RunFrame = std::function<void()>;  ///< runs one frame of the game

    SimulatedInput(rt::Machine& machine, InputDevice initial_device)
        : is_mixed(initial_device == InputDevice::mixed),
          device(is_mixed ? InputDevice::keys : initial_device),
          machine_(machine) {}

    const bool is_mixed;  ///< switches at random between mouse, keyboard and gamepad
    InputDevice device;   ///< the current device

    void pick_device();  ///< call before each step; picks a new device if `is_mixed`

    /// Sets the seed for the random timing of presses. The same number always gives the same
    /// behaviour.
    void set_seed(unsigned seed) { random_.seed(seed); }

    /// Returns how many frames to hold a key: 80 to 150 ms for arrow keys, 100 to 250 ms for
    /// others.
    int press_frames(rt::Key key);
    /// Returns where a touch that started at `pixel` ends: sometimes a few pixels away.
    rt::Vec2 touch_end_position(rt::Vec2 pixel);
    /// Whether to press a second time although the first press was enough. True for one press in
    /// eight.
    bool should_repeat_press() { return random_between(1, 8) == 1; }

    void press(rt::Key key, int frames, const RunFrame& run_frame);
    void press(rt::Key key, const RunFrame& run_frame) { press(key, press_frames(key), run_frame); }
    void tap(rt::Vec2 pixel, const RunFrame& run_frame);

    /// Presses or releases a key, or the corresponding gamepad button if there is one. With
    /// `InputDevice::touch`, touches the position that `screen_key_position` returns for the key,
    /// if any.
    void hold(rt::Key key, bool down);
    std::function<std::optional<rt::Vec2>(rt::Key)> screen_key_position;
    void touch(rt::TouchPhase phase, rt::Vec2 pixel);

  private:
    int random_between(int min, int max);

    rt::Machine& machine_;
    std::mt19937 random_;
    std::optional<rt::Vec2> touched_key_;  ///< the on-screen key that a finger is holding
};

}  // namespace seirinki
