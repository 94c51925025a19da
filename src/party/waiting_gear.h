#pragma once

#include "party/gear.h"

namespace seirinki {

// Weapons and armour that the player can get only once, but that didn't fit into the bag even
// beyond its limit. They are stored in the save and move into the bag as soon as there is room.

/// Adds a new piece to the waiting ones and notifies the player. Returns false if there is no room
/// for another waiting piece.
bool add_waiting_gear(GameLib& app, int item, int level);
/// Returns the first waiting item, or 0 if there is none.
int first_waiting_item(const GameLib& app);
/// Moves as many waiting pieces into the bag as fit, and notifies the player of each.
void move_waiting_gear_to_bag(GameLib& app, GearKind gear);

}  // namespace seirinki
