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

/// What a player has in hands.
enum class Hand { finger, keys, pad, mixed };
Hand hand_named(const std::string& name);

bool is_arrow(rt::Key key);

/// Keys, a pad or a finger, as the machine's devices report them, and people's ways with them: what
/// they press stays down for a while, a finger slips, and some press again.
class PlayHands {
  public:
    using Frame = std::function<void()>;  ///< lets the game go on

    PlayHands(rt::Machine& machine, Hand hand)
        : mixes(hand == Hand::mixed), kind(mixes ? Hand::keys : hand), machine_(machine) {}

    const bool mixes;  ///< one hand lies on the mouse, the other on the keys or takes up the pad
    Hand kind;         ///< what the next step is done with

    void change();  ///< before a step: who mixes them may take another

    /// Other people are quicker or slower; the same do the same again.
    void belong_to(unsigned somebody) { chance_.seed(somebody); }

    /// For how many frames they hold a key: arrows 80 to 150 ms, what decides 100 to 250.
    int time_for(rt::Key key);
    /// Where a finger is when it lifts.
    rt::Vec2 slipped(rt::Vec2 pixel);
    /// Whether they press once more, though the first press was enough.
    bool press_again() { return drawn(1, 8) == 1; }

    void press(rt::Key key, int frames, const Frame& frame);
    void press(rt::Key key, const Frame& frame) { press(key, time_for(key), frame); }
    void tap(rt::Vec2 pixel, const Frame& frame);

    /// A key, or the pad's button for it; some keys have none. A finger presses what the screen has
    /// for it, if anything.
    void hold(rt::Key key, bool down);
    std::function<std::optional<rt::Vec2>(rt::Key)> on_screen;
    void touch(rt::TouchPhase phase, rt::Vec2 pixel);

  private:
    int drawn(int least, int most);

    rt::Machine& machine_;
    std::mt19937 chance_;
    std::optional<rt::Vec2> pressed_;  ///< where a finger holds down a key of the screen
};

}  // namespace seirinki
