#pragma once

#include <optional>
#include <string>

namespace seirinki {
struct GameLib;

// Great blows, of which a player may tell others. Each milestone brings star stones once, however
// many games are saved.

/// From now on blows that are stronger than any before count.
void milestones_init();

/// The milestone to ask about, once after each such blow; none when sharing is switched off.
std::optional<int> milestone_news(GameLib& app);

/// "５０００００"
std::string milestone_damage(int milestone);
int milestone_stones(int milestone);

/// Tells others, and brings the stones; what could not be stored is asked again.
void share_milestone(GameLib& app, int milestone);
void decline_milestone(GameLib& app, int milestone);

}  // namespace seirinki
