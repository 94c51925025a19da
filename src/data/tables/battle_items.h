#pragma once

#include "data/table.h"

namespace seirinki {

struct BattleItem {
    int usable;  ///< -1 = can't be used in battle
    int range = 0;
    int effects =
        0;  ///< bits: 1 HP, 2 EP, 4 skill effect, 0x10 cures, 0x200 revives, 0x400 attacks ...
    int amount = 0;
    int amount2 = 0;
};

namespace GDAT {

/// Battle items, indexed by item id 0-65.
extern const List<BattleItem> btlItemDataTbl;
// By tab of the battle item menu: the effect bits of the items on the tab, and the effect bits that
// exclude an item.
extern const List<int> btl_tab_item_type;
extern const List<int> btl_tab_item_remove_type;

// Healing outside of battles, for one member and for the whole party. The index is the item's
// effect code minus 1 for HP, or minus 11 for EP.
extern const List<int> item_heal_hp_add_tbl;
extern const List<int> item_heal_hp_add_all_tbl;
extern const List<int> item_heal_mp_add_tbl;
extern const List<int> item_heal_mp_add_all_tbl;

// Not used yet: the table below.
/// HP from the three items that restore HP and EP. Unused, because `btlItemDataTbl` defines these
/// amounts.
extern const List<int> item_heal_hmp_add_tbl;

}  // namespace GDAT
}  // namespace seirinki
