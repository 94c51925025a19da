#pragma once

#include <vector>

#include "data/tables/activities.h"

namespace seirinki {
struct GameLib;

// Rewards of quests, missions and minigames. Some rewards don't go into the bag: gold, star stones,
// coins, tickets and cards. An arena coin is the same as an energy element.

bool has_room_for(const GameLib& app, const ItemCount& reward);
/// Gives a reward to the party. `level` is the level of weapons and armour.
void give_reward(GameLib& app, const ItemCount& reward, int level = 0);
/// The result of giving a reward. `not_stored`: the reward wasn't given, because it changes several
/// records that couldn't be stored together.
enum class RewardResult { received, no_room, not_stored };

/// Stores these rewards in the list of items just received, ordered by item number.
void set_obtained_items(GameLib& app, std::vector<ItemCount> rewards);

}  // namespace seirinki
