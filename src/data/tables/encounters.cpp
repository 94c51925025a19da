/*
 * Sets how often battles begin and which of them follow special rules. The tables by map or area
 * are read by position, so their entries can't be reordered, while the short lists at the end are
 * only searched for a number.
 */
#include "data/tables/encounters.h"

namespace seirinki::GDAT {

// clang-format off

constexpr List<EncounterSteps> encount_hosuu_tbl{"encount_hosuu_tbl", {
    {23, 18}, {50, 40}, {65, 55}, {50, 40}, {50, 40},  // 0
    {50, 40}, {55, 45}, {55, 45}, {55, 45}, {60, 50},  // 5
    {55, 45}, {60, 50}, {60, 50}, {50, 40}, {40, 35},  // 10
    {60, 50}, {60, 50}, {35, 30}, {40, 35}, {55, 50},  // 15
    {70, 65}, {80, 75}, {45, 40}, {45, 40}, {45, 40},  // 20
    {45, 40}, {45, 40}, {65, 60}, {80, 75}, {85, 80},  // 25
    {90, 85}, {40, 35}, {40, 35}, {70, 65}, {20, 15},  // 30
}};

// The only row: a section has 40 cells plus the random extra, and its encounter comes after the
// first 30.
constexpr List<EncounterSteps> sea_encount_hosuu_tbl{"sea_encount_hosuu_tbl", {{40, 30}}};

// No chest, rock or metal enemies join any battle.
constexpr List<int> takara_set_tbl{"takara_set_tbl", {
    -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1,
    -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1,
    -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1,
    -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1,
    -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1,
    -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1,
}};

// Area n owns cells 2n and 2n + 1, so the 142 cells cover areas 0-70; area 70 uses cells 140 and
// 141.
constexpr List<int> metal_set_tbl{"metal_set_tbl", {
    -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1,
    -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1,
    -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1,
    -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1,
    -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1,
    -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1,
}};

// Without entries, this list matches no group.
constexpr List<int> non_result_btl_tbl{"non_result_btl_tbl", {}};

// Groups are numbered from 0, so -1 can't match a battle.
constexpr List<int> damageCutEmyGroup{"damageCutEmyGroup", {-1}};

constexpr List<int> magicDamageHalfGroup{"magicDamageHalfGroup", {-1}};

// Unlike the lists around it, this one holds a monster id, not a group.
constexpr List<int> mon_no_tbl{"mon_no_tbl", {2}};

// 999 can't be mistaken for a group, because the highest one is 319.
constexpr List<int> golemHpReigaiBtlNoTbl{"golemHpReigaiBtlNoTbl", {999}};

constexpr List<int> reraysSkillUseEmyGroup{"reraysSkillUseEmyGroup", {-1}};

// clang-format on

}  // namespace seirinki::GDAT
