/*
 * Holds lookup tables for scripted scenes: event searches, orders of choices, text colours,
 * variable ranges and groups of character numbers.
 */
#include "data/engine/scripts.h"

namespace seirinki::SYSDAT {

// clang-format off

constexpr List<EventSearch> tbl_make{"tbl_make", {{20, 1}, {2, 2}, {4, 0}}};

// Each row is an order of 0 to 3 in which 3 stays last. Only six such orders exist, so {1, 2, 0,
// 3} and {2, 0, 1, 3} fill the eight rows by appearing twice, which doubles their weight in an
// even pick.
constexpr Table<int> rnd_sel_tbl{"rnd_sel_tbl", {
    {0, 1, 2, 3}, {1, 0, 2, 3}, {0, 2, 1, 3}, {1, 2, 0, 3}, {2, 0, 1, 3}, {2, 1, 0, 3},
    {1, 2, 0, 3}, {2, 0, 1, 3},
}};

constexpr List<int> top_msg_col_tbl{"top_msg_col_tbl", {
    0xFFFFFF, 0xFFFF00, 0xFFB400, 0x00FF72, 0x00FFD2, 0xFF0000,
}};

constexpr List<int> chr_name_col{"chr_name_col", {
    0xFFAEDE, 0xB6FFA5, 0xFFA734, 0x70DCFF, 0x13BFFF, 0x47B8FF, 0xD2729A, 0xDA9665, 0xFFCEEB,
    0x9AF185, 0xF6D7B9, 0xFFFFFF, 0xFFFFFF, 0xFFFFFF,
}};

// The position is the colour number, so the repeated white entries have to stay to keep the later
// numbers in place.
constexpr List<int> col_tbl{"col_tbl", {
    0xFFFFFF, 0xFFFFFF, 0xFF0000, 0x00CCFF, 0xFFFFFF, 0x3B1D88, 0xFFA200, 0xFF92D5, 0xF728FF,
    0x00FF22, 0xFFFFFF, 0xFFFFFF, 0xFFFFFF, 0xFFFFFF, 0xFFFFFF, 0xFFFFFF,
}};

// The final -1 is an end mark, so new numbers go before it.
constexpr List<int> flg_eve_sys_set_cancel_tbl{"flg_eve_sys_set_cancel_tbl", {
    13, 130, 131, 132, 133, 134, 135, 136, 137, 138, 139, 140, 141, 142, 143, 144, 145, 146, -1,
}};

constexpr List<VariableRange> hensu_min_max_chk_tbl{"hensu_min_max_chk_tbl", {
    {20, 0, 100}, {21, 0, 100}, {22, 0, 100}, {23, 0, 100}, {24, 0, 100},
}};

// In the first eight rows, the number is 5828 + row + 8 * column: row 2, column 3 gives 5854. The
// last row breaks this pattern and counts up by 1 from 5865.
constexpr Table<int> HenChrIdxChgTbl{"HenChrIdxChgTbl", {
    {5828, 5836, 5844, 5852}, {5829, 5837, 5845, 5853}, {5830, 5838, 5846, 5854},
    {5831, 5839, 5847, 5855}, {5832, 5840, 5848, 5856}, {5833, 5841, 5849, 5857},
    {5834, 5842, 5850, 5858}, {5835, 5843, 5851, 5859}, {5865, 5866, 5867, 5868},
}};

// clang-format on

}  // namespace seirinki::SYSDAT
