#pragma once

#include <array>

#include "data/table.h"
#include "data/tables/worn_effects.h"

namespace seirinki {

/// An effect that a piece of equipment has while it is worn.
struct EquipmentEffect {
    WornEffect effect;
    int value;
};

/// Percentages added to HP, EP, STR, VIT, MND, MDEF and AGL.
using StatBonus = std::array<int, 7>;

struct ItemLevel {
    int item;
    int level;
};

namespace GDAT {

extern const List<int> wep_str_tbl;  ///< attack by weapon - 66
extern const List<int> amr_def_tbl;  ///< defence by armour - 197
// By bit number of the story's shop rank: the lowest attack or defence of newly found equipment.
extern const List<int> wepLowestAtkTbl;
extern const List<int> amrLowestDefTbl;

/// By item - 66.
extern const List<StatBonus> equ_up_stat_tbl;
/// By item - 66.
extern const Table<EquipmentEffect> soubi_kouka_tbl;

extern const List<ItemLevel> arena_bugu_add_tbl;

// Not used yet.
extern const Table<int> soubi_seichou_tbl;   ///< what equipment would gain by being worn
extern const Table<int> tinpin_up_stat_tbl;  ///< what rare finds would add to their owner's stats

}  // namespace GDAT
}  // namespace seirinki
