#pragma once

#include "data/table.h"

namespace seirinki::GDAT {

// All numbers are indices of saved shorts for character 0. For another character, add that
// character's number. The slots are those of `party/equipped_gear.h`.

// Indices of saved shorts, for code that loops over all slots or stats. Not used yet: the rules use
// the names of `state/save_layout.h`.

// The item worn in each slot, for each of the three outfits.
extern const List<int> soubi_idx_tbl;
extern const List<int> soubi_idx_tbl2;
extern const List<int> soubi_idx_tbl3;
// The numbers of the records that store the level and the slots of the worn weapon and armour, for
// each of the three outfits.
extern const List<int> soubi_param_tbl;
extern const List<int> soubi_param_tbl2;
extern const List<int> soubi_param_tbl3;

// Each stat is the sum of several saved shorts. Each of these tables lists one of them for every
// stat, in the order maxHP, maxMP, STR, VIT, INT, MVIT, SPD.
extern const List<int> stat_idx;  ///< the part from the level
/// Permanent bonuses, followed by total attack and defence.
extern const List<int> add_stat_idx;
extern const List<int> add_stat2_idx;    ///< the part from equipment percentages
extern const List<int> add_passive_idx;  ///< the part from passive skills, 0 = none

/// By slot: the icon beside it, for slots without pictures.
extern const List<int> soubi_icon_tbl;
/// Indices of saved shorts by character, for code that loops over all slots.
extern const Table<int> stat_hen_idx;
extern const List<int> wep_hensu_tbl;   ///< saved shorts with a character's weapon in each outfit
extern const List<int> hatake_grp_tbl;  ///< groups of items that the thaw room gives
extern const List<int> soubi_type_tbl;  ///< by slot: row of `item_type_tbl`
/// By row number in `soubi_type_tbl`: the `item_trait` of items that fit into the slot. Unused and
/// out of date: slot 2 takes accessories with the trait `accessory1`, slot 3 those with
/// `accessory2` (`equipment_slot_of`).
extern const List<int> item_type_tbl;
extern const List<int> item_grp_tbl;  ///< by tab of the bag: the group of items that it lists

}  // namespace seirinki::GDAT
