#pragma once

#include "data/table.h"

namespace seirinki {

/// A prize of the draw box.
struct BoxPrize {
    int slot;  ///< saved short 8400 + slot counts how many were drawn
    int rank;  ///< 1-4, 4 the rarest
    int item;
    int copies;
    int strength = 0;  ///< added attack or defence of a weapon or armour
};

struct ValueRange {
    int lowest;
    int highest;
};

namespace GDAT {

/// By box.
extern const Table<BoxPrize> gatya_box_table;

// How the results of a draw are shown.
inline constexpr int gatya_efe_num = 245;        ///< effect of rank 0
inline constexpr int gatya_efe_wait_time = 140;  ///< frames before a single result
inline constexpr float gatya_start_wait = 3.8f;  ///< seconds before the results

// Random levels of dropped weapons and armour, by rarity 0-3.
extern const List<int> lv_hiritu_tbl;    ///< divisor of the highest level
extern const List<int> lv_hoshou_tbl;    ///< levels added at least
extern const List<int> ooatari_rnd_tbl;  ///< a big hit is one in ...

// The two effect slots of a weapon or armour, by slot type - 1.
extern const List<ValueRange> slot_param_min_max_tbl;
extern const List<int> slot_rank_tbl;
extern const List<int> col_idx_tbl;  ///< colour by number of filled slots or by value

// Tiers in rising order of attack and of defence.
extern const List<int> wep_atk_upper_idx;
extern const List<int> amr_def_upper_idx;

}  // namespace GDAT
}  // namespace seirinki
