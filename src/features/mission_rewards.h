#pragma once

#include <vector>

#include "features/rewards.h"

namespace seirinki {
struct GameLib;

// What missions pay (their counters are in features/missions.h).

/// The missions of a tab in the order of the list: first those whose reward waits, then those under
/// way, the most advanced first, then the finished ones. The last mission pays for the whole tab
/// and stays at the end.
std::vector<int> TrophyListInit(const GameLib& app, int tab);
/// The missions whose reward waits, of all open tabs.
std::vector<int> waiting_missions(const GameLib& app);
/// Whether a reward of a mission or of the battle pass waits.
bool rewards_wait(const GameLib& app);

/// Takes the rewards of these missions as far as there is room. Each also brings points for the
/// battle pass. Rewards that exist only once for all saved games are stored at once, together with
/// the game.
Received MissionHousyuuSet(GameLib& app, const std::vector<int>& missions);

}  // namespace seirinki
