#pragma once

#include <vector>

#include "features/rewards.h"

namespace seirinki {
struct GameLib;

// What missions pay (their counters are in features/missions.h).

/// The missions of a tab: first those whose reward waits, then the rest by how far they are, then
/// what is over. The last one pays for the whole tab.
std::vector<int> TrophyListInit(const GameLib& app, int tab);
/// Those of all open tabs.
std::vector<int> waiting_missions(const GameLib& app);
/// A reward of a mission or of the battle pass waits.
bool rewards_wait(const GameLib& app);

/// Takes the rewards of these missions as far as there is room. Each also brings points for the
/// battle pass. What all saved games share is stored at once, together with the game.
Received MissionHousyuuSet(GameLib& app, const std::vector<int>& missions);

}  // namespace seirinki
