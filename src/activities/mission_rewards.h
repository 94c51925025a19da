#pragma once

#include <vector>

#include "activities/rewards.h"

namespace seirinki {
struct GameLib;

// The rewards of missions. For the progress of missions, see activities/missions.h.

/// Returns the missions of a tab in display order: first those with an available reward, then those
/// in progress, starting with the most advanced, then the finished ones. The last mission rewards
/// the player for the whole tab and always comes last.
std::vector<int> TrophyListInit(const GameLib& app, int tab);
/// Returns the missions with an available reward in all unlocked tabs.
std::vector<int> missions_with_reward(const GameLib& app);
/// Whether a mission or the battle pass has an available reward.
bool has_available_rewards(const GameLib& app);

/// Takes the rewards of these missions, if there is room for them. Each reward also gives points
/// for the battle pass. Rewards that can be taken only once across all saves are stored
/// immediately, together with the save.
RewardResult MissionHousyuuSet(GameLib& app, const std::vector<int>& missions);

}  // namespace seirinki
