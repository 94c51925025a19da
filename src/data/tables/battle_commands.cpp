#include "data/tables/battle_commands.h"

namespace seirinki::GDAT {

// clang-format off

constexpr List<int> BtlCommandConvertTable{"BtlCommandConvertTable", {
    5, 4, 3, 2, 1, 0, 10, 7, 8, 9,
}};

constexpr List<int> BtlCommandConvertTable2{"BtlCommandConvertTable2", {
    5, 4, 6, 3, 2, 1, 0, 10, 7, 8, 9,
}};

constexpr List<Place2> command_str_tbl{"command_str_tbl", {{14, 318}, {14, 318}}};

constexpr List<int> tagCharaIconTbl{"tagCharaIconTbl", {457, 458, 459, 460, 461, 442}};

constexpr List<int> tagShoukanIconTbl{"tagShoukanIconTbl", {443}};

// clang-format on

}  // namespace seirinki::GDAT
