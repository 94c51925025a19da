#pragma once

#include <cstdint>

#include "data/table.h"
#include "data/tables/points.h"

namespace seirinki::GDAT {

// Commands: 0 = attack, 1 = skill, 2 = own skills, 3 = item, 4 = line-up, 5 = defend, 6 =
// formation, 7 = escape, 8 = auto, 9 = repeat, 10 = speed.

// By position of a command button: its command. The second table is used while all six members
// fight.
extern const List<int> BtlCommandConvertTable;
extern const List<int> BtlCommandConvertTable2;
extern const List<Point2> command_str_tbl;  ///< position of the button that stops auto-battle
extern const List<int> tagCharaIconTbl;     ///< icons of party members, indexed by character

// Not used yet: everything below.
extern const Table<int> b_key_tbl;                  ///< keys of commands, by layout
extern const List<int> btl_pha_tbl;                 ///< by command: the phase that it starts
extern const List<int> btl_com_tbl;                 ///< by key: its command
extern const Table<std::int64_t> b_key_on_chk_tbl;  ///< keys of commands, as bits

}  // namespace seirinki::GDAT
