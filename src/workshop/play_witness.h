#pragma once

#include <array>
#include <vector>

namespace seirinki {
struct GameLib;

/// Checks that gold, star stones and things are only lost after a decision of the player, whatever
/// else is pressed.
class PlayWitness {
  public:
    /// Call this when the player decides something: what follows may cost something.
    void decided() { left_ = kMoment; }
    /// Call this once a frame; fails when something was lost without a decision. Scenes may take
    /// things, but no money.
    void watch(GameLib& app, bool scene, bool battle);

  private:
    static constexpr int kMoment = 900;  ///< frames after a decision in which it may cost something

    int left_ = kMoment;
    std::array<int, 3> money_{};
    std::vector<int> things_;
};

}  // namespace seirinki
