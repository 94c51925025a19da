#pragma once

#include <string>

#include "runtime/devices.h"
#include "runtime/math.h"

namespace rt {
class Machine;
}

namespace seirinki {

inline constexpr int kMinute = 3600;  ///< frames

/// What a player has in hands.
enum class Hand { finger, keys, pad };
Hand hand_named(const std::string& name);

/// Keys, a pad or a finger, as the machine's devices report them.
class PlayHands {
  public:
    PlayHands(rt::Machine& machine, Hand kind) : kind(kind), machine_(machine) {}

    const Hand kind;

    /// A key, or the pad's button for it; some keys have none.
    void hold(rt::Key key, bool down);
    void hold(rt::Key key, rt::PadButton button, bool down);
    void touch(rt::TouchPhase phase, rt::Vec2 pixel);

  private:
    rt::Machine& machine_;
};

}  // namespace seirinki
