#pragma once

#include <vector>

namespace seirinki {
struct GameLib;

/// Checks that the player only loses gold, star stones, tickets and items after making a decision,
/// never through accidental input.
class ItemLossCheck {
  public:
    /// Call when the player makes a decision. It may cost something during the next `kGraceFrames`
    /// frames.
    void allow_loss() { grace_frames_ = kGraceFrames; }
    /// Call once per frame. Fails if the player has lost something without a decision. Scenes may
    /// take items, but no money.
    void check(GameLib& app, bool in_scene, bool in_battle);

  private:
    static constexpr int kGraceFrames = 900;

    struct Money {
        int gold, star_stones, tickets;
    };

    int grace_frames_ = kGraceFrames;
    Money money_{};
    std::vector<int> item_counts_;  ///< by item
};

}  // namespace seirinki
