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

/// The input devices that a play can use. `mixed` changes between mouse, keys and pad.
enum class Hand { finger, keys, pad, mixed };
Hand hand_named(const std::string& name);

bool is_arrow(rt::Key key);

/// Sends keys, pad buttons or touches to the machine as people make them: presses last a while, a
/// finger slips, and some presses are repeated.
class PlayHands {
  public:
    using Frame = std::function<void()>;  ///< runs one frame of the game

    PlayHands(rt::Machine& machine, Hand hand)
        : mixes(hand == Hand::mixed), kind(mixes ? Hand::keys : hand), machine_(machine) {}

    const bool mixes;  ///< changes at random between mouse, keys and pad
    Hand kind;         ///< the device for the next step

    void change();  ///< call this before a step: picks another device if `mixes`

    /// Sets whose habits to imitate: some people are quicker, others slower. The same number always
    /// behaves the same.
    void belong_to(unsigned somebody) { chance_.seed(somebody); }

    /// How many frames a key is held: arrows 80 to 150 ms, keys that decide something 100 to 250.
    int time_for(rt::Key key);
    /// Where a finger lifts that has touched `pixel`: now and then a few dots aside.
    rt::Vec2 slipped(rt::Vec2 pixel);
    /// Whether to press once more though the first press was enough.
    bool press_again() { return drawn(1, 8) == 1; }

    void press(rt::Key key, int frames, const Frame& frame);
    void press(rt::Key key, const Frame& frame) { press(key, time_for(key), frame); }
    void tap(rt::Vec2 pixel, const Frame& frame);

    /// Presses or releases a key, or the pad's button for it; keys without such a button stay keys.
    /// A finger touches the place that `on_screen` returns for the key, if any.
    void hold(rt::Key key, bool down);
    std::function<std::optional<rt::Vec2>(rt::Key)> on_screen;
    void touch(rt::TouchPhase phase, rt::Vec2 pixel);

  private:
    int drawn(int least, int most);

    rt::Machine& machine_;
    std::mt19937 chance_;
    std::optional<rt::Vec2> pressed_;  ///< where a finger holds down a key drawn on the screen
};

}  // namespace seirinki
