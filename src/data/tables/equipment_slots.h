#pragma once

#include "data/table.h"

namespace seirinki::GDAT {

// All numbers are elements of the saved shorts, to which the character is added. Slots: 0 weapon,
// 1 armour, 2 accessory of category 32, 3-6 accessories of category 512.

// What is worn in each slot, for each of the three outfits.
extern const List<int> soubi_idx_tbl;
extern const List<int> soubi_idx_tbl2;
extern const List<int> soubi_idx_tbl3;
// The work record of the worn weapon and armour.
extern const List<int> soubi_param_tbl;
extern const List<int> soubi_param_tbl2;
extern const List<int> soubi_param_tbl3;

// Parts of a stat: maxHP, maxMP, STR, VIT, INT, MVIT, SPD.
extern const List<int> stat_idx;         ///< from the level
extern const List<int> add_stat_idx;     ///< flat additions; 7 and 8 are whole ATK and DEF
extern const List<int> add_stat2_idx;    ///< from equipment percentages
extern const List<int> add_passive_idx;  ///< from passive skills, 0 none

/// By tab of the item menu: item group of its list.

}  // namespace seirinki::GDAT
