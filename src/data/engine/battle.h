#pragma once

#include "data/table.h"
#include "data/tables/places.h"

namespace seirinki {

struct StatGain {
    int stat;
    int amount;
};

/// The glittering effects above a dropped item, by its rarity 0-2.
struct DropEffects {
    int first_item;
    int end_item;
    int effects[3];
};

namespace SYSDAT {

extern const List<StatGain> skill_add_stat_tbl;  ///< by skill type: what a skill level gives

extern const List<int> btlEmyStatusDrawAreaOrder;

extern const List<Place2> dropPosOfs;  ///< x and z of the first, second and third drop
extern const List<DropEffects> dropEfeNoTbl;

extern const List<int> efe_non_hanten_tbl;  ///< effects that are never mirrored

// Not used yet.
extern const List<int> chrSelectAreaOfsX;  ///< x at which a touch selects a member, by column
extern const List<int> chrSelectAreaOfsY;  ///< y at which a touch selects a member, by row
/// Like the tables above, but for enemies. Taps use the positions of the battlers instead.
extern const List<int> emySelectAreaOfs;
/// Effects to remove before the next battle of a chain. Currently all effects are removed.
extern const List<int> efe_use_tbl;

}  // namespace SYSDAT
}  // namespace seirinki
