/*
 * Sets the minimum strength of found gear as the story advances, and lists further levels and
 * bonuses for items.
 */
#include "data/tables/equipment.h"

namespace seirinki::GDAT {

// clang-format off

constexpr List<int> wepLowestAtkTbl{"wepLowestAtkTbl", {
    20, 30, 20, 40, 60, 85, 115, 115, 140, 160, 160, 185, 220, 220,
}};

// Shares its index with `wepLowestAtkTbl`, so both need 14 entries: stage 4 demands 60 attack or
// 45 defence.
constexpr List<int> amrLowestDefTbl{"amrLowestDefTbl", {
    10, 10, 10, 20, 45, 65, 100, 100, 120, 143, 157, 165, 200, 200,
}};

// The item ids aren't sorted, so a search has to go through the list from the start.
constexpr List<ItemLevel> arena_bugu_add_tbl{"arena_bugu_add_tbl", {
    {211, 5},
    {212, 5},
    {239, 3},
    { 78, 5},
    {238, 3},
    {124, 5},
    {227, 5},
}};

constexpr Table<int> soubi_seichou_tbl{"soubi_seichou_tbl", {
    {100, 125, 150},
    {125, 150, 175},
    {150, 175, 200},
    {200, 250, 300},
    {175, 200, 225},
    {250, 300, 350},
    {300, 350, 400},
    {350, 400, 450},
}};

// Rows 0-6 raise one stat each and row 9 raises all seven. The zero rows 7 and 8 add nothing but
// keep row 9 at its number.
constexpr Table<int> tinpin_up_stat_tbl{"tinpin_up_stat_tbl", {
    {   0,   0,   0,   0,   0,  50,   0},
    {   0,   0,   0,   0,  50,   0,   0},
    {   0,   0,  50,   0,   0,   0,   0},
    {   0,   0,   0,  50,   0,   0,   0},
    {   0,   0,   0,   0,   0,   0,  50},
    {1000,   0,   0,   0,   0,   0,   0},
    {   0, 200,   0,   0,   0,   0,   0},
    {   0,   0,   0,   0,   0,   0,   0},
    {   0,   0,   0,   0,   0,   0,   0},
    {3000, 600, 200, 200, 200, 200, 200},
    {   0,   0,   0,   0,   0,   0,   0},
}};

// clang-format on

}  // namespace seirinki::GDAT
