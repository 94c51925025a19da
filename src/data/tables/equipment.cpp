#include "data/tables/equipment.h"

namespace seirinki::GDAT {

// clang-format off

constexpr List<int> wepLowestAtkTbl{"wepLowestAtkTbl", {
    20, 30, 20, 40, 60, 85, 115, 115, 140, 160, 160, 185, 220, 220,
}};

constexpr List<int> amrLowestDefTbl{"amrLowestDefTbl", {
    10, 10, 10, 20, 45, 65, 100, 100, 120, 143, 157, 165, 200, 200,
}};

constexpr List<ItemLevel> arena_bugu_add_tbl{"arena_bugu_add_tbl", {
    {211, 5},
    {212, 5},
    {239, 3},
    { 78, 5},
    {238, 3},
    {124, 5},
    {227, 5},
}};

// clang-format on

}  // namespace seirinki::GDAT
