/*
 * Fixed data that divides item ids into groups and gives ranges of them an icon.
 */
#include "data/tables/items.h"

namespace seirinki::GDAT {

// clang-format off

constexpr List<int> item_base_tbl{"item_base_tbl", {0, 66, 197, 256, 256, 321, 580}};

// The end is exclusive and the ranges leave gaps: ids 59 to 65 match no row.
constexpr List<ItemIconRange> item_icon_idx_tbl{"item_icon_idx_tbl", {
    {  0,   0,  41},
    { 94,  41,  59},
    { 17,  66,  89},
    { 18,  89, 112},
    { 19, 112, 135},
    { 16, 135, 157},
    {195, 157, 177},
    {196, 177, 197},
    {  3, 197, 256},
    {  4, 256, 290},
    {  6, 290, 321},
    {  5, 321, 441},
}};

constexpr List<int> wep_chg_ptn_tbl{"wep_chg_ptn_tbl", {200, 201, 202, 199, 197, 198}};

// clang-format on

}  // namespace seirinki::GDAT
