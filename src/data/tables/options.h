#pragma once

#include "data/table.h"

namespace seirinki::GDAT {

// By option 0-38.
extern const List<int> sys_sav_tbl;  ///< byte of the system record, -1 not stored
extern const List<int> opt_idx_cnt;  ///< number of values; 101 for a gauge from 0 to 100
/// The options screen from top to bottom: option numbers, with -1 to -5 for its headings.
extern const List<int> opt_dat_idx;

// Nobody reads these yet; each comment says what the table is for.
extern const Table<int> vol_tbl;  ///< steps of the volume, for keys that change it

}  // namespace seirinki::GDAT
