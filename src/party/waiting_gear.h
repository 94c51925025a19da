#pragma once

#include "party/gear.h"

namespace seirinki {

// Weapons and armour that come only once and found not even a place beyond the bag's limit. They
// wait in the saved game, and come by themselves as soon as others have gone.

/// Keeps a new piece waiting and tells the player; false when it can't.
bool let_gear_wait(GameLib& app, int item, int level);
/// The first that waits, 0 when none does.
int waiting_item(const GameLib& app);
/// Puts those that have room now into the bag, and tells of them by their names.
void take_waiting_gear(GameLib& app, Gear gear);

}  // namespace seirinki
