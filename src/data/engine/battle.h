#pragma once

#include "data/table.h"
#include "data/tables/places.h"

namespace seirinki {

struct StatGain {
    int stat;
    int amount;
};

/// What glitters over a dropped item, by its rarity 0-2.
struct DropEffects {
    int first_item;
    int end_item;
    int effects[3];
};

namespace SYSDAT {

extern const List<StatGain> skill_add_stat_tbl;  ///< by skill type: what a skill level gives

extern const List<int> btlEmyStatusDrawAreaOrder;

// Where a tap picks a battler: offsets of the party's rows and columns, slant of the enemy's
// columns.

extern const List<Place2> dropPosOfs;  ///< x and z of the first, second and third drop
extern const List<DropEffects> dropEfeNoTbl;

extern const List<int> efe_non_hanten_tbl;  ///< effects that are never mirrored

// Nobody asks for these yet; each says what it is for.
extern const List<int> chrSelectAreaOfsX;  ///< where a finger picks a member by column
extern const List<int> chrSelectAreaOfsY;  ///< and by row
extern const List<int> emySelectAreaOfs;   ///< and an enemy; ours are touched where they stand
/// Effects cleared away before the next battle of a chain; all are.
extern const List<int> efe_use_tbl;

}  // namespace SYSDAT
}  // namespace seirinki
