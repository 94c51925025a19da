/*
 * Defines the constant tables behind enemies and the chests that fight. The header has to be
 * included first, because a constexpr object stays local to its file unless an earlier extern
 * declaration gives it external linkage.
 */
#include "data/tables/battle_cast.h"

namespace seirinki::GDAT {

// clang-format off

constexpr Table<ItemWeight> iwa_tbl{"iwa_tbl", {}};

// Types 5 to 9 repeat the counts of 0 to 4. Type 2 has 24, so it can contain the entries up to and
// including 32, which is armour 229. A count above 39 would run past the end of the list.
constexpr List<int> takara_amr_max{"takara_amr_max", {7, 16, 24, 32, 39, 7, 16, 24, 32, 39}};

constexpr List<int> takara_amr_idx_tbl{"takara_amr_idx_tbl", {
    0, 1, 2, 3, 4, 5, 6, 7, 28, 29, 8, 9, 10, 11, 30, 31, 12, 13, 14, 15, 16, 17, 18, 32, 20, 21,
    22, 19, 33, 24, 25, 26, 23, 34, 27, 35, 36, 37, 38,
}};

constexpr List<MonsterChange> y_mon_idx_tbl{"y_mon_idx_tbl", {
    {82, 73},
    {83, 74},
    {84, 75},
    {85, 76},
    {86, 77},
    {87, 78},
    {88, 79},
    {89, 80},
}};

constexpr List<MonsterChange> uni_mon_idx_tbl{"uni_mon_idx_tbl", {{203, 204}}};

constexpr List<EnemyIcon> mon_irregular_icon_tbl{"mon_irregular_icon_tbl", {{999, 375}}};

constexpr List<int> mon_target_icon_tbl{"mon_target_icon_tbl", {
    362, 361, 362, 362, 362, 362, 511, 368,
}};

constexpr List<int> hanten_otomo_model_tbl{"hanten_otomo_model_tbl", {}};

// A highest enemy level of 50 counts as 80 on hard (160%) and as 115 on very hard (230%).
constexpr List<int> emy_lv_late{"emy_lv_late", {100, 100, 160, 230}};

constexpr List<int> slv_late{"slv_late", {80, 100, 120, 140}};

constexpr List<int> game_lv_late{"game_lv_late", {60, 100, 150, 260}};

constexpr Table<ItemWeight> takara_tbl{"takara_tbl", {}};

constexpr List<int> takara_wep_max{"takara_wep_max", {5, 8, 14, 17, 20, 5, 8, 14, 17, 20}};

constexpr List<int> takara_wep_idx_tbl{"takara_wep_idx_tbl", {
    0, 1, 7, 8, 9, 2, 10, 11, 3, 12, 13, 4, 14, 15, 5, 16, 17, 6, 18, 19,
}};

constexpr List<int> non_kara_percent{"non_kara_percent", {75, 76, 77, 78, 79, 75, 76, 77, 78, 79}};

// clang-format on

}  // namespace seirinki::GDAT
