/*
 * Sorts items into the tabs of the battle menu by their effect bits, and sets how much they heal
 * outside of battles.
 */
#include "data/tables/battle_items.h"

namespace seirinki::GDAT {

// clang-format off

constexpr List<int> btl_tab_item_type{"btl_tab_item_type", {
    0x40100001, 0x40100002, 0x40100298, static_cast<int>(0x800BF004u), 0x3FE00420,
}};

// Only the last tab excludes anything: 0x200 is `revives`, so an item that attacks and also
// revives stays off it, but still matches the third tab.
constexpr List<int> btl_tab_item_remove_type{"btl_tab_item_remove_type", {0, 0, 0, 0, 0x200}};

constexpr List<int> item_heal_hp_add_tbl{"item_heal_hp_add_tbl", {150, 500, 1500, 3500, 6000, 0}};

// The order follows the effect code, not the amount: code 1 heals 30000 and code 2 heals 2400.
constexpr List<int> item_heal_hp_add_all_tbl{"item_heal_hp_add_all_tbl", {
    30000, 2400, 12000, 0, 0,
}};

constexpr List<int> item_heal_mp_add_tbl{"item_heal_mp_add_tbl", {75, 150, 300, 500, 900, 0}};

constexpr List<int> item_heal_mp_add_all_tbl{"item_heal_mp_add_all_tbl", {3000, 300, 900, 0, 0}};

constexpr List<int> item_heal_hmp_add_tbl{"item_heal_hmp_add_tbl", {1000, 2500, 3500}};

// clang-format on

}  // namespace seirinki::GDAT
