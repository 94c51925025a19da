#pragma once

#include <vector>

#include "common/numbers.h"
#include "party/gear_records.h"

// Each member of the party has three outfits and wears one of them. The other two only remember
// their pieces, which lie in the bag as favourites. So no piece can be in two places, and the
// outfits need no room of their own.

namespace seirinki {
struct GameLib;

/// The outfit that a member wears, 0 to 2.
int outfit_worn(const GameLib& app, CharacterNo character);

/// Changes into the member's next outfit. An outfit that the player has never changed is the same
/// as the one before it.
///
/// If a piece of the outfit can't be had, its slot stays as it was. Returns the missing items.
std::vector<int> wear_next_outfit(GameLib& app, CharacterNo character);

/// How many of a ring or an ornament are needed for outfits that aren't worn now: one for each
/// character who has it in such an outfit and doesn't wear it.
int kept_for_outfits(const GameLib& app, int item);

/// Removes a piece that is gone for good from all outfits. Otherwise they would take the next piece
/// with the same record for it.
void forget_piece(GameLib& app, Gear gear, int record);

}  // namespace seirinki
