#pragma once

#include "data/table.h"

namespace seirinki {

/// How a script searches for its events: width of an entry, and what it may create.
struct EventSearch {
    int base;
    int make;
};

/// A saved short that scripts keep between two values.
struct VariableRange {
    int variable;
    int least;
    int most;
};

namespace SYSDAT {

extern const List<EventSearch> tbl_make;

extern const Table<int> rnd_sel_tbl;  ///< orders in which answers may be shuffled

// Colours 0xRRGGBB.
extern const List<int> top_msg_col_tbl;  ///< of the message at the top of the screen
extern const List<int> chr_name_col;     ///< of speakers' names
extern const List<int> col_tbl;          ///< of words in a message, by colour code

extern const List<int> flg_eve_sys_set_cancel_tbl;  ///< events that leave no mark when seen
extern const List<VariableRange> hensu_min_max_chk_tbl;

/// By slot of the party on the map: saved shorts with the member's field character, the first
/// being the one in use.
extern const Table<int> HenChrIdxChgTbl;
/// First and last saved byte that events may always write. Nobody asks for it yet.
inline constexpr Table<int> scr_flg_exception_range_tbl{"scr_flg_exception_range_tbl", {}};

}  // namespace SYSDAT
}  // namespace seirinki
