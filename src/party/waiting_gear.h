#pragma once

#include "party/gear.h"

namespace seirinki {

// Weapons and armour that come only once and found no place in the bag, not even beyond its limit.
// They wait in the saved game and move into the bag as soon as other pieces have left it.

/// Adds a new piece to those that wait and tells the player; false when no more can wait.
bool let_gear_wait(GameLib& app, int item, int level);
/// The first item that waits, 0 for none.
int waiting_item(const GameLib& app);
/// Moves waiting pieces into the bag, as far as there is room, and tells the player their names.
void take_waiting_gear(GameLib& app, Gear gear);

}  // namespace seirinki
