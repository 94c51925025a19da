#pragma once

#include "data/table.h"

namespace seirinki::GDAT {

// All numbers are indices of saved shorts for character 0. For another character, add that
// character's number. Slots: 0 = weapon, 1 = armour, 2 = accessory of category 32, 3-6 =
// accessories of category 512.

// Indices of saved shorts, for code that loops over all slots or stats. Not used yet: the rules use
// the names of `state/save_map.h`.

// The item worn in each slot, for each of the three outfits.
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

/// By slot: the icon beside it, for slots without pictures.
extern const List<int> soubi_icon_tbl;
/// Indices of saved shorts by character, for code that loops over all slots.
extern const Table<int> stat_hen_idx;
extern const List<int> wep_hensu_tbl;   ///< indices of saved shorts for a character's three styles
extern const List<int> hatake_grp_tbl;  ///< groups of items that the thaw room gives
extern const List<int> soubi_type_tbl;  ///< by slot: row of `item_type_tbl`
/// The kind of item that fits; `CanSoubiChara` checks the items themselves instead.
extern const List<int> item_type_tbl;
extern const List<int> item_grp_tbl;  ///< by tab of the bag: group of its list

}  // namespace seirinki::GDAT
