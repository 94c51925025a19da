/*
 * Lets loops find the saved shorts behind slots, stats and outfits. The weapon of character 2 in
 * the first outfit, for example, is at 675 + 2 = 677.
 */
#include "data/tables/equipment_slots.h"

namespace seirinki::GDAT {

// clang-format off

constexpr List<int> soubi_idx_tbl{"soubi_idx_tbl", {675, 683, 691, 4345, 755, 1478, 1486}};

constexpr List<int> soubi_idx_tbl2{"soubi_idx_tbl2", {996, 4353, 4369, 4385, 4385, 4385, 4385}};

constexpr List<int> soubi_idx_tbl3{"soubi_idx_tbl3", {1308, 4361, 4377, 4393, 4393, 4393, 4393}};

// Only slots 0 and 1, the weapon and the armour, have a record; 0 means that the slot has none.
constexpr List<int> soubi_param_tbl{"soubi_param_tbl", {1849, 6000, 0, 0, 0, 0, 0}};

constexpr List<int> soubi_param_tbl2{"soubi_param_tbl2", {1857, 6006, 0, 0, 0, 0, 0}};

constexpr List<int> soubi_param_tbl3{"soubi_param_tbl3", {4308, 6012, 0, 0, 0, 0, 0}};

constexpr List<int> stat_idx{"stat_idx", {563, 579, 635, 651, 659, 1076, 667}};

// Has two entries more than `stat_idx`, so a loop over the seven stats must stop before 1140.
constexpr List<int> add_stat_idx{"add_stat_idx", {707, 715, 723, 731, 747, 1084, 739, 1140, 1148}};

constexpr List<int> add_stat2_idx{"add_stat2_idx", {929, 937, 1108, 1116, 1132, 1092, 1124}};

// The zeros for maxHP and maxMP have to be skipped, not read as index 0.
constexpr List<int> add_passive_idx{"add_passive_idx", {0, 0, 5110, 5118, 5134, 5142, 5126}};

constexpr List<int> soubi_icon_tbl{"soubi_icon_tbl", {2, 3, 4, 4, 4, 4, 4}};

// Each row collects indices of one stat from `stat_idx`, `add_stat_idx` and `add_stat2_idx`: row 0
// holds their entries for STR. The last row has only the level part of maxHP.
constexpr Table<int> stat_hen_idx{"stat_hen_idx", {
    { 635,  723, 1108},
    { 651,  731, 1116},
    { 659,  747, 1132},
    {1076, 1084, 1092},
    { 667,  739, 1124},
    { 563},
}};

// Repeats the first entry of the three `soubi_idx_tbl` tables, so they have to change together.
constexpr List<int> wep_hensu_tbl{"wep_hensu_tbl", {675, 996, 1308}};

constexpr List<int> hatake_grp_tbl{"hatake_grp_tbl", {0, 2}};

constexpr List<int> soubi_type_tbl{"soubi_type_tbl", {0, 1, 2, 3, 4, 5, 6}};

constexpr List<int> item_type_tbl{"item_type_tbl", {1, 4, 32, 512, 512, 512, 512}};

// The tab number isn't always the group: tab 4 lists group 6.
constexpr List<int> item_grp_tbl{"item_grp_tbl", {0, 1, 2, 3, 6}};

// clang-format on

}  // namespace seirinki::GDAT
