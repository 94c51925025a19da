/*
 * Turns the buttons and keys of the battle menu into commands, icons and phases by plain lookup.
 */
#include "data/tables/battle_commands.h"

namespace seirinki::GDAT {

// clang-format off

constexpr List<int> BtlCommandConvertTable{"BtlCommandConvertTable", {
    5, 4, 3, 2, 1, 0, 10, 7, 8, 9,
}};

// Formation (6) is inserted at position 2, so each later button moves down by one: item (3) is at
// position 3 here, but at position 2 in the first table.
constexpr List<int> BtlCommandConvertTable2{"BtlCommandConvertTable2", {
    5, 4, 6, 3, 2, 1, 0, 10, 7, 8, 9,
}};

constexpr List<Point2> command_str_tbl{"command_str_tbl", {{14, 318}, {14, 318}}};

constexpr List<int> tagCharaIconTbl{"tagCharaIconTbl", {457, 458, 459, 460, 461, 442}};

constexpr Table<int> b_key_tbl{"b_key_tbl", {
    {15, 16, 17, 18, 19, 20, 21},
    {22, 23, 24},
    {15, 16, 17, 18, 19, 20, 21},
    {22, 23, 24},
}};

constexpr List<int> btl_pha_tbl{"btl_pha_tbl", {7, 9, 9, 8, 14, 32, 15, 49, 2, 2}};

constexpr List<int> btl_com_tbl{"btl_com_tbl", {0, 1, 2, 3, 4, 5, 6, 7, 8, 9}};

// Key 15 of `b_key_tbl` is 1 << 15 here.
constexpr Table<std::int64_t> b_key_on_chk_tbl{"b_key_on_chk_tbl", {{
    1 << 15, 1 << 16, 1 << 17, 1 << 18, 1 << 19, 1 << 20, 1 << 21, 1 << 22, 1 << 23, 1 << 24, 1 << 25,
}}};

// clang-format on

}  // namespace seirinki::GDAT
