#pragma once

#include <vector>

#include "data/tables/pastimes.h"

namespace seirinki {
struct GameLib;

// What quests, missions and pastimes pay. Some of it doesn't go into the bag: gold, star stones,
// coins, tickets and cards.

bool has_room(const GameLib& app, const ItemCount& reward);
/// Gives a reward to the party. `strength` is the level of weapons and armour.
void give(GameLib& app, const ItemCount& reward, int strength = 0);
/// What became of a reward. `not_stored`: the reward changes several records, which could not be
/// stored together, so it wasn't given.
enum class Received { taken, no_room, not_stored };

/// Makes these rewards the list of things just obtained, in the order of their item numbers.
void list_obtained(GameLib& app, std::vector<ItemCount> rewards);

}  // namespace seirinki
