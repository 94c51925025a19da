#pragma once

#include "data/table.h"

namespace seirinki {

namespace item_trait {
enum {
    weapon = 0x001,
    armour = 0x004,
    accessory2 = 0x020,
    field_use = 0x040,
    key_item = 0x080,
    battle_use = 0x100,
    accessory1 = 0x200,  ///< element rings and the like
};
}  // namespace item_trait

struct ItemRow {
    int traits;                 ///< `item_trait` bits
    int kind;                   ///< consumables: 1 = whole party; weapons: type 0-5; others -1
    int effect;                 ///< effect code of a consumable that is used in the field
    int wearers;                ///< bit c: character c may wear it; consumables: grade 0-2
    int spare = 0, spare2 = 0;  ///< not used
};

/// Items first ... end - 1 show this icon.
struct ItemIconRange {
    int icon;
    int first;
    int end;
};

struct ItemIcon {
    int item;
    int icon;
};

struct WeaponImage {
    int image;  ///< 0 = the character's usual weapon
    int type;
};

namespace GDAT {

/// The first item of each group: consumables, weapons, armour, an empty group, accessories, key
/// items, end.
extern const List<int> item_base_tbl;
/// All items, indexed by item id.
extern const List<ItemRow> item_dat_tbl;
extern const List<ItemIconRange> item_icon_idx_tbl;
extern const List<ItemIcon> item_tokubetu_icon_tbl;

extern const List<WeaponImage> btlWeponImgTbl;  ///< indexed by weapon id - 66
/// By weapon type: the icon in lists for weapons that have their own image in battles.
extern const List<int> wep_chg_ptn_tbl;
extern const List<int> wep_narabi_tbl;  ///< weapons in display order

// Indexed by accessory id - 256: the elements whose skills it unlocks (9 = all, -1 = none), and the
// highest rank of these skills.
extern const Table<int> ring_zoku_tbl;
extern const Table<int> ring_limit_tbl;

}  // namespace GDAT
}  // namespace seirinki
