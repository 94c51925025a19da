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

inline constexpr int kMinute = 3600;  ///< frames

/// The input devices that a play can use. `mixed` switches between mouse, keyboard and gamepad.
enum class Hand { finger, keys, pad, mixed };
Hand hand_named(const std::string& name);

bool is_arrow(rt::Key key);

/// Sends key presses, gamepad buttons or touches to the machine with human imprecision: presses
/// have varying lengths, touches slip a little, and some presses are repeated.
class PlayHands {
  public:
    using Frame = std::function<void()>;  ///< runs one frame of the game

    PlayHands(rt::Machine& machine, Hand hand)
        : mixes(hand == Hand::mixed), kind(mixes ? Hand::keys : hand), machine_(machine) {}

    const bool mixes;  ///< switches at random between mouse, keyboard and gamepad
    Hand kind;         ///< the current device

    void change();  ///< call before each step; picks a new device if `mixes`

    /// Sets the seed for the random timing of presses. The same number always gives the same
    /// behaviour.
    void belong_to(unsigned somebody) { chance_.seed(somebody); }

    /// Returns how many frames to hold a key: 80 to 150 ms for arrow keys, 100 to 250 ms for
    /// others.
    int time_for(rt::Key key);
    /// Returns where a touch that started at `pixel` ends: sometimes a few pixels away.
    rt::Vec2 slipped(rt::Vec2 pixel);
    /// Whether to press a second time although the first press was enough. True for one press in
    /// eight.
    bool press_again() { return drawn(1, 8) == 1; }

    void press(rt::Key key, int frames, const Frame& frame);
    void press(rt::Key key, const Frame& frame) { press(key, time_for(key), frame); }
    void tap(rt::Vec2 pixel, const Frame& frame);

    /// Presses or releases a key, or the corresponding gamepad button if there is one. With
    /// `Hand::finger`, touches the position that `on_screen` returns for the key, if any.
    void hold(rt::Key key, bool down);
    std::function<std::optional<rt::Vec2>(rt::Key)> on_screen;
    void touch(rt::TouchPhase phase, rt::Vec2 pixel);

  private:
    int drawn(int least, int most);

    rt::Machine& machine_;
    std::mt19937 chance_;
    std::optional<rt::Vec2> pressed_;  ///< the on-screen key that a finger is holding
};

}  // namespace seirinki
