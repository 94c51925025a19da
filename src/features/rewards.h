#pragma once

#include <vector>

#include "data/tables/pastimes.h"

namespace seirinki {
struct GameLib;

// What quests, missions and pastimes pay. Some of it doesn't go into the bag: gold, star stones,
// coins, tickets and cards.

bool has_room(const GameLib& app, const ItemCount& reward);
void give(GameLib& app, const ItemCount& reward);
/// How it went. What lies in several records is stored at once, or not given.
enum class Received { taken, no_room, not_stored };

/// Makes these the list of things just obtained.
void list_obtained(GameLib& app, const std::vector<ItemCount>& rewards);

}  // namespace seirinki
