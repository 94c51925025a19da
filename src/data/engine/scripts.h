#pragma once

#include "data/table.h"

namespace seirinki {

/// The format of one kind of event table (`EventTable`) in a script. `base` is the number of bytes
/// before the conditions of an entry. `make` isn't used.
struct EventSearch {
    int base;
    int make;
};

/// When a script adds to the saved short `variable`, the sum is kept between `min` and `max`.
struct VariableRange {
    int variable;
    int min;
    int max;
};

namespace SYSDAT {

extern const List<EventSearch> tbl_make;

extern const Table<int> rnd_sel_tbl;  ///< orders into which the answers of a choice can be shuffled

// Colours 0xRRGGBB.
extern const List<int> top_msg_col_tbl;  ///< colours of banners (script/banners.h)
extern const List<int> chr_name_col;     ///< colours of speakers' names
extern const List<int> col_tbl;          ///< colours of words in a message, by colour code

extern const List<int> flg_eve_sys_set_cancel_tbl;  ///< events that aren't recorded as seen
extern const List<VariableRange> hensu_min_max_chk_tbl;

/// Scripts can store the positions of nine characters. Each row belongs to one position. It
/// contains the indices of four saved shorts: the character's number on the map, its x, its y and
/// its direction.
extern const Table<int> HenChrIdxChgTbl;
/// Ranges of saved bytes, as {first, last}, that scripts may write in addition to those of
/// `scripts_may_write_flag`. Not used yet.
inline constexpr Table<int> scr_flg_exception_range_tbl{"scr_flg_exception_range_tbl", {}};

}  // namespace SYSDAT
}  // namespace seirinki
