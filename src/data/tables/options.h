#pragma once

#include "data/table.h"

namespace seirinki::GDAT {

// Indexed by option 0-38.
extern const List<int> sys_sav_tbl;  ///< byte of the system record, -1 = not stored
extern const List<int> opt_idx_cnt;  ///< number of values; 101 for a gauge from 0 to 100
/// The options screen from top to bottom: option numbers, and -1 to -5 for the headings.
extern const List<int> opt_dat_idx;

// Not used yet: the table below.
extern const Table<int> vol_tbl;  ///< steps of the volume, for keys that change it

}  // namespace seirinki::GDAT
