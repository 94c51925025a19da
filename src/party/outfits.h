#pragma once

#include <vector>

#include "common/numbers.h"
#include "party/gear_records.h"

// Each member has three outfits, and wears one of them. The other two only remember their things,
// which lie in the bag as favourites: so nothing can be in two places, and nothing takes room.

namespace seirinki {
struct GameLib;

/// The outfit that a member wears, 0 to 2.
int outfit_worn(const GameLib& app, CharacterNo character);

/// Changes into the next one. One that was never made different stays like the one before it.
///
/// Where something can't be had, that slot stays as it was. The answer are the things missed.
std::vector<int> wear_next_outfit(GameLib& app, CharacterNo character);

/// How many of a ring or an ornament members would miss who have it in an outfit that they don't
/// wear now.
int kept_for_outfits(const GameLib& app, int item);

/// A piece is gone for good: no outfit may take the next one with its record for it.
void forget_piece(GameLib& app, Gear gear, int record);

}  // namespace seirinki
