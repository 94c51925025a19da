#pragma once

#include "data/table.h"

namespace seirinki {

/// The effects of an item in battle, as bits. An item can have several.
namespace battle_item_effect {
enum : int {
    restores_hp = 0x1,
    restores_ep = 0x2,
    gives_state = 0x4,
    fills_gauge = 0x8,
    cures_ailments = 0x10,
    attacks_repeatedly = 0x20,
    halves_ep = 0x40,
    resets_lowered_stats = 0x80,
    costs_hp = 0x100,
    revives = 0x200,
    attacks = 0x400,
    raises_atk = 0x1000,
    raises_def = 0x2000,
    raises_agl = 0x4000,
    raises_mnd = 0x8000,
    raises_mdef = 0x10000,
    copies_user_hp_and_ep = 0x20000,
    improves_drops = 0x80000,
    refreshes_half = 0x100000,
    steals = 0x200000,
    inflicts_ailment = 0x400000,
    gives_element = 0x800000,
    lowers_atk = 0x1000000,
    lowers_def = 0x2000000,
    lowers_agl = 0x4000000,
    lowers_mnd = 0x8000000,
    lowers_mdef = 0x10000000,
    refreshes = 0x40000000,
    guarantees_drops = -0x7fffffff - 1,
};
}

struct BattleItem {
    int usable;  ///< -1 = can't be used in battle
    int range = 0;
    int effects = 0;  ///< bits of `battle_item_effect`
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
