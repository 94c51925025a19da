#pragma once

#include <array>
#include <vector>

namespace seirinki {
struct GameLib;

/// Checks that the player only loses gold, star stones, tickets and items after making a decision,
/// never through accidental input.
class PlayWitness {
  public:
    /// Call when the player makes a decision. It may cost something during the next `kMoment`
    /// frames.
    void decided() { left_ = kMoment; }
    /// Call once per frame. Fails if the player has lost something without a decision. Scenes may
    /// take items, but no money.
    void watch(GameLib& app, bool scene, bool battle);

  private:
    static constexpr int kMoment = 900;  ///< frames

    int left_ = kMoment;
    std::array<int, 3> money_{};
    std::vector<int> things_;
};

}  // namespace seirinki
