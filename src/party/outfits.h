#pragma once

#include <vector>

#include "common/number_types.h"
#include "party/gear_records.h"

// Each party member has three outfits and wears one of them. The other two are only lists of
// pieces; the pieces themselves are in the bag, marked as favourites so that they can't be sold.
// This way no piece is stored twice, and the outfits need no room of their own.

namespace seirinki {
struct GameLib;

/// The outfit that a member wears, 0 to 2.
int current_outfit_index(const GameLib& app, CharacterId character);

/// Changes a party member into the next outfit. An outfit that the player has never edited has the
/// same pieces as the one before it.
///
/// If a piece of the outfit isn't available, that slot stays unchanged. Returns the items that were
/// missing.
std::vector<int> equip_next_outfit(GameLib& app, CharacterId character);

/// Returns how many of an accessory are needed for outfits that aren't being worn: one for each
/// character who has it in such an outfit and isn't wearing it now.
int reserved_count_for_outfits(const GameLib& app, int item);

/// Clears a deleted piece's data id in all outfits. Otherwise an outfit would use the next piece
/// that gets the same data id. The outfits still list the item, which then counts as missing.
void clear_data_id_in_outfits(GameLib& app, GearKind gear, int data_id);

}  // namespace seirinki
