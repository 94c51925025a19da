#pragma once

#include <optional>
#include <string>

namespace seirinki {
struct GameLib;

// Milestones for high damage in a single hit, which the player can share with others. Sharing a
// milestone gives star stones, but only once across all saves.

/// Starts checking whether a hit sets a new damage record.
void milestones_init();

/// Returns the milestone that the game should offer to share now. Returns each record only once,
/// and nothing if sharing is switched off.
std::optional<int> take_new_milestone(GameLib& app);

/// Returns the damage as shown to the player: "５０００００"
std::string milestone_damage(int milestone);
int milestone_reward(int milestone);

/// Shares the milestone and gives its star stones. If the star stones couldn't be stored, the game
/// offers to share the milestone again.
void share_milestone(GameLib& app, int milestone);
void decline_milestone(GameLib& app, int milestone);

}  // namespace seirinki
