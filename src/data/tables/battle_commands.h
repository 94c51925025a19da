#pragma once

#include <cstdint>

#include "data/table.h"
#include "data/tables/places.h"

namespace seirinki::GDAT {

// Commands: 0 attack, 1 skill, 2 own skills, 3 item, 4 line-up, 5 defend, 6 formation, 7 escape,
// 8 auto, 9 repeat, 10 speed.

// By place of a command button; the second while all six members fight.
extern const List<int> BtlCommandConvertTable;
extern const List<int> BtlCommandConvertTable2;
extern const List<Place2> command_str_tbl;  ///< button that stops auto-battle
extern const List<int> tagCharaIconTbl;     ///< by character
extern const List<int> tagShoukanIconTbl;   ///< by summoned unit

}  // namespace seirinki::GDAT
