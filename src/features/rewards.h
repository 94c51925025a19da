#pragma once

#include <vector>

#include "data/tables/pastimes.h"

namespace seirinki {
struct GameLib;

// What quests, missions and pastimes pay. Some of it doesn't go into the bag: gold, star stones,
// coins, tickets and cards.

bool has_room(const GameLib& app, const ItemCount& reward);
/// Weapons and armour can come with a strength.
void give(GameLib& app, const ItemCount& reward, int strength = 0);
/// How it went. What lies in several records is stored at once, or not given.
enum class Received { taken, no_room, not_stored };

/// Makes these the list of things just obtained, in the order of their numbers.
void list_obtained(GameLib& app, std::vector<ItemCount> rewards);

}  // namespace seirinki
