#pragma once

#include "data/table.h"

namespace seirinki::GDAT {

// By option 0-38.
extern const List<int> sys_sav_tbl;  ///< byte of the system record, -1 not stored
extern const List<int> opt_idx_cnt;  ///< number of values; 101 is a gauge
/// The options screen from top to bottom: options, and headings -1 ... -5.
extern const List<int> opt_dat_idx;

// Nobody asks for these yet; each says what it is for.
extern const Table<int> vol_tbl;  ///< steps of the volume, for keys that turn it

}  // namespace seirinki::GDAT
