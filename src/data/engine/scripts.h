#pragma once

#include "data/table.h"

namespace seirinki {

/// How a script searches its event tables: the size of an entry's header, and what the entry may
/// create.
struct EventSearch {
    int base;
    int make;
};

/// A saved short that scripts keep within a range.
struct VariableRange {
    int variable;
    int least;
    int most;
};

namespace SYSDAT {

extern const List<EventSearch> tbl_make;

extern const Table<int> rnd_sel_tbl;  ///< orders into which the answers of a choice can be shuffled

// Colours 0xRRGGBB.
extern const List<int> top_msg_col_tbl;  ///< colours of the message at the top of the screen
extern const List<int> chr_name_col;     ///< colours of speakers' names
extern const List<int> col_tbl;          ///< colours of words in a message, by colour code

extern const List<int> flg_eve_sys_set_cancel_tbl;  ///< events that aren't recorded as seen
extern const List<VariableRange> hensu_min_max_chk_tbl;

/// By party slot on the map: the saved shorts with the member's field character. Only the first one
/// is used.
extern const Table<int> HenChrIdxChgTbl;
/// First and last saved byte of each range that events may always write. Not used yet.
inline constexpr Table<int> scr_flg_exception_range_tbl{"scr_flg_exception_range_tbl", {}};

}  // namespace SYSDAT
}  // namespace seirinki
