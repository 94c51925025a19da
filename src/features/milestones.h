#pragma once

#include <optional>
#include <string>

namespace seirinki {
struct GameLib;

// Milestones for great damage, which the player can share with others. Each one brings star stones
// once, however many games are saved.

/// Starts watching for blows that deal more damage than any before.
void milestones_init();

/// The milestone that the player should be asked to share, once after each such blow; none when
/// sharing is switched off.
std::optional<int> milestone_news(GameLib& app);

/// The damage as the player reads it: "５０００００"
std::string milestone_damage(int milestone);
int milestone_stones(int milestone);

/// Shares the milestone and gives its star stones. When these could not be stored, the player is
/// asked again.
void share_milestone(GameLib& app, int milestone);
void decline_milestone(GameLib& app, int milestone);

}  // namespace seirinki
