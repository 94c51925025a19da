#pragma once

#include <array>

#include "data/table.h"
#include "data/tables/gear_effects.h"

namespace seirinki {

/// An effect that a piece of equipment has while it is worn.
struct EquipmentEffect {
    GearEffect effect;
    int value;
};

/// Percentages added to HP, EP, STR, VIT, MND, MDEF and AGL.
using StatBonus = std::array<int, 7>;

struct ItemLevel {
    int item;
    int level;
};

namespace GDAT {

extern const List<int> wep_str_tbl;  ///< attack, indexed by weapon id - 66
extern const List<int> amr_def_tbl;  ///< defence, indexed by armour id - 197
// By stage of the story (`StoryShopRankIdxGet`): the lowest attack or defence of newly found
// equipment.
extern const List<int> wepLowestAtkTbl;
extern const List<int> amrLowestDefTbl;

/// Percentages added to the wearer's stats, indexed by item id - 66.
extern const List<StatBonus> equ_up_stat_tbl;
/// Effects of worn equipment, indexed by item id - 66.
extern const Table<EquipmentEffect> soubi_kouka_tbl;

extern const List<ItemLevel> arena_bugu_add_tbl;

// Not used yet: everything below.
extern const Table<int> soubi_seichou_tbl;  ///< what equipment would gain by being worn
/// Stat bonuses for the owners of rare finds, a kind of item that the game doesn't have.
extern const Table<int> tinpin_up_stat_tbl;

}  // namespace GDAT
}  // namespace seirinki
