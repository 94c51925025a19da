#pragma once

#include <array>
#include <vector>

namespace seirinki {
struct GameLib;

/// Sees to it that gold, stones and things go only where the player has decided something, whatever
/// else the hand presses.
class PlayWitness {
  public:
    /// What follows may cost something.
    void decided() { left_ = kMoment; }
    /// Once a frame; fails when something has gone by itself. Scenes take things, but no money.
    void watch(GameLib& app, bool scene, bool battle);

  private:
    static constexpr int kMoment = 900;  ///< frames

    int left_ = kMoment;
    std::array<int, 3> money_{};
    std::vector<int> things_;
};

}  // namespace seirinki
