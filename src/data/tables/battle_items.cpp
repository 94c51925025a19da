#include "data/tables/battle_items.h"

namespace seirinki::GDAT {

// clang-format off

constexpr List<BattleItem> btlItemDataTbl{"btlItemDataTbl", {
    {200, 0, 0x1, 150},  // 0 HP
    {200, 0, 0x1, 500},  // 1
    {200, 0, 0x1, 1500},  // 2
    {200, 0, 0x1, 3500},  // 3
    {200, 0, 0x1, 6000},  // 4
    {200, 0, 0x2, 75},  // 5 EP
    {200, 0, 0x2, 150},  // 6
    {200, 0, 0x2, 300},  // 7
    {200, 0, 0x2, 500},  // 8
    {200, 0, 0x2, 900},  // 9
    {200, 0, 0x3, 150, 1000},  // 10 HP and EP
    {200, 0, 0x3, 300, 2500},  // 11
    {200, 0, 0x3, 500, 3500},  // 12
    {200, 23, 0x1, 30000},  // 13 everybody
    {200, 23, 0x2, 3000},  // 14
    {200, 0, 0x10, 0x4000},  // 15 cures
    {200, 0, 0x10, 0x80000},  // 16
    {200, 0, 0x10, 0x1000},  // 17
    {200, 0, 0x10, 0x800},  // 18
    {200, 0, 0x10, 0xA0C00},  // 19
    {200, 0, 0x200, 25},  // 20 revival
    {200, 0, 0x200, 50},  // 21
    {200, 0, 0x40000000, 100},  // 22
    {200, 23, 0x40000000, 100},  // 23
    {200, 0, 0x400, 5, 1},  // 24 bombs
    {200, 7, 0x400, 22, 1},  // 25
    {200, 11, 0x400, 39, 1},  // 26
    {200, 11, 0x400, 56, 1},  // 27
    {200, 23, 0x400, 15, 1},  // 28
    {200, 23, 0x20, 32, 2},  // 29
    {200, 23, 0x20, 49, 2},  // 30
    {200, 23, 0x20, 66, 2},  // 31
    {200, 0, 0x1000, 30},  // 32 drinks
    {200, 0, 0x2000, 30},  // 33
    {200, 0, 0x4000, 30},  // 34
    {200, 0, 0x4, 34},  // 35
    {200, 23, 0x80000, 25},  // 36
    {-1},  // 37 not in battle
    {-1},  // 38
    {-1},  // 39
    {200, 0, 0x8, 42},  // 40
    {-1}, {-1}, {-1}, {-1}, {-1}, {-1}, {-1}, {-1}, {-1}, {-1}, {-1}, {-1}, {-1},  // 41
    {-1}, {-1}, {-1}, {-1}, {-1}, {-1}, {-1}, {-1}, {-1}, {-1}, {-1}, {-1},  // 54
}};

constexpr List<int> btl_tab_item_type{"btl_tab_item_type", {
    0x40100001, 0x40100002, 0x40100298, static_cast<int>(0x800BF004u), 0x3FE00420,
}};

constexpr List<int> btl_tab_item_remove_type{"btl_tab_item_remove_type", {0, 0, 0, 0, 0x200}};

constexpr List<int> item_heal_hp_add_tbl{"item_heal_hp_add_tbl", {150, 500, 1500, 3500, 6000, 0}};

constexpr List<int> item_heal_hp_add_all_tbl{"item_heal_hp_add_all_tbl", {
    30000, 2400, 12000, 0, 0,
}};

constexpr List<int> item_heal_mp_add_tbl{"item_heal_mp_add_tbl", {75, 150, 300, 500, 900, 0}};

constexpr List<int> item_heal_mp_add_all_tbl{"item_heal_mp_add_all_tbl", {3000, 300, 900, 0, 0}};

// clang-format on

}  // namespace seirinki::GDAT
