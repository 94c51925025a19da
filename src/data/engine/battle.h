#pragma once

#include "data/table.h"
#include "data/tables/places.h"

namespace seirinki {

struct StatGain {
    int stat;
    int amount;
};

/// The glittering effects over a dropped item, by its rarity 0-2.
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

// Nobody reads these yet; each comment says what the table is for.
extern const List<int> chrSelectAreaOfsX;  ///< x at which a finger picks a member, by column
extern const List<int> chrSelectAreaOfsY;  ///< the same by row
/// The same for enemies; taps use the places where battlers stand.
extern const List<int> emySelectAreaOfs;
/// Effects to remove before the next battle of a chain; in fact all are removed.
extern const List<int> efe_use_tbl;

}  // namespace SYSDAT
}  // namespace seirinki
