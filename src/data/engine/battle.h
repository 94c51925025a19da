#pragma once

#include "data/table.h"
#include "data/tables/points.h"

namespace seirinki {

struct StatGain {
    int stat;
    int amount;
};

/// The glittering effects above a dropped item with an id from `first_item` to `end_item` - 1, by
/// its rarity 0-2.
struct DropEffects {
    int first_item;
    int end_item;
    int effects[3];
};

namespace SYSDAT {

/// By element: the stat that a character gains at every second rank in this element.
extern const List<StatGain> skill_add_stat_tbl;

extern const List<int> btlEmyStatusDrawAreaOrder;

extern const List<Point2> dropPosOfs;  ///< x and z of the first, second and third dropped item
extern const List<DropEffects> dropEfeNoTbl;

extern const List<int> efe_non_hanten_tbl;  ///< effects that are never mirrored

// Not used yet: everything below.
extern const List<int> chrSelectAreaOfsX;  ///< x at which a touch selects a member, by row
extern const List<int> chrSelectAreaOfsY;  ///< y at which a touch selects a member, by column
/// Like the two tables above, but for enemies. Unused, because taps are compared with the positions
/// of the enemies.
extern const List<int> emySelectAreaOfs;
/// Effects to remove before the next battle of a chain. Unused, because all effects are removed.
extern const List<int> efe_use_tbl;

}  // namespace SYSDAT
}  // namespace seirinki
