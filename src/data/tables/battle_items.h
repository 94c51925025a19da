#pragma once

#include "data/table.h"

namespace seirinki {

struct BattleItem {
    int usable;  ///< -1 not in battle
    int range = 0;
    int effects =
        0;  ///< bits: 1 HP, 2 EP, 4 skill effect, 0x10 cures, 0x200 revives, 0x400 attacks ...
    int amount = 0;
    int amount2 = 0;
};

namespace GDAT {

/// By item id 0-65.
extern const List<BattleItem> btlItemDataTbl;
// By tab of the battle item menu: the effect bits of the items on the tab, and the effect bits that
// exclude an item.
extern const List<int> btl_tab_item_type;
extern const List<int> btl_tab_item_remove_type;

// Healing outside of battles, by effect code of the item - 1 (HP) or - 11 (EP): for one member, and
// for the whole party.
extern const List<int> item_heal_hp_add_tbl;
extern const List<int> item_heal_hp_add_all_tbl;
extern const List<int> item_heal_mp_add_tbl;
extern const List<int> item_heal_mp_add_all_tbl;

// Not used yet.
/// HP from the three items that restore HP and EP; `btlItemDataTbl` defines them instead.
extern const List<int> item_heal_hmp_add_tbl;

}  // namespace GDAT
}  // namespace seirinki
