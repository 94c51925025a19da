#pragma once

#include "data/table.h"

namespace seirinki {

/// A prize in the box of the crafting draw (activities/crafting_draw.h).
struct BoxPrize {
    int slot;  ///< saved short 8400 + slot counts how many were drawn
    int rank;  ///< 1 to 4, 4 = rarest
    int item;
    int copies;
    int strength = 0;  ///< added attack or defence of a weapon or armour
};

struct ValueRange {
    int min;
    int max;
};

namespace GDAT {

/// The prizes in each box of the crafting draw.
extern const Table<BoxPrize> gatya_box_table;

/// Number of the effect that shows a prize of rank 0. The effects for higher ranks follow.
inline constexpr int gatya_efe_num = 245;

// Random levels of dropped weapons and armour, by rarity 0-3.
extern const List<int> lv_hiritu_tbl;    ///< the highest possible level is divided by this
extern const List<int> lv_hoshou_tbl;    ///< minimum number of added levels
extern const List<int> ooatari_rnd_tbl;  ///< one in this many finds has a big bonus

// The effects that a slot of a weapon or armour can have, indexed by kind of effect - 1.
extern const List<ValueRange> slot_param_min_max_tbl;
extern const List<int> slot_rank_tbl;
/// Text colours for the slots of weapons and armour. For a whole piece, the index is the number of
/// its filled slots. For a single slot, it is 0 to 2 for a low, medium or high value, and 3 for the
/// highest possible value.
extern const List<int> col_idx_tbl;

// The weapons of each type in ascending order of attack, and the armour in ascending order of
// defence.
extern const List<int> wep_atk_upper_idx;
extern const List<int> amr_def_upper_idx;

/// Positions of the prizes when ten or eleven are shown together.
extern const List<int> gatya_offset_X_10;
extern const List<int> gatya_offset_Y_10;
extern const List<int> gatya_offset_X_11;
extern const List<int> gatya_offset_Y_11;

// Not used yet: everything below. The first two values have been replaced by `anime_link_tbl`.
inline constexpr int gatya_efe_wait_time = 140;      ///< frames before a single result
inline constexpr float gatya_start_wait = 3.8f;      ///< seconds before several results
extern const List<int> gatya_price_tbl;              ///< prices of one draw
extern const List<int> gatya_10_price_tbl;           ///< prices of ten draws
extern const Table<int> gatya_category_tbl;          ///< kinds of prizes that can be chosen
extern const Table<int> gatya_non_weapon_item_list;  ///< prizes that aren't equipment
extern const List<int> gatya_start_effect;           ///< effects that start the presentation
/// Effects to stop after the presentation. Unused, because all effects are stopped.
extern const List<std::string_view> gatya_efe_names;
/// Strength of helmets by rank; no character wears helmets.
extern const List<int> helm_def_upper_idx;
extern const List<int> kouka_hoshou_tbl;  ///< by rank of a find: its minimum number of effects
extern const List<int> slot_hoshou_tbl;   ///< by rank: its minimum number of slots
extern const List<int> slot_rnd_tbl;      ///< chance of a first, second and third slot
extern const List<int> slot_param_mode_rnd_tbl_amr;  ///< by kind of slot: its chance in armour
extern const List<int> slot_type_tbl_amr;            ///< kinds of slots that armour can have
extern const List<int> rank_slot_price_tbl;          ///< price of a better slot

}  // namespace GDAT
}  // namespace seirinki
