/*
 * Builds lists of rows from what the party owns, wears or has just received, with filters that
 * decide what gets in. Items that are only counted share one row for each id, while each weapon or
 * armour has its own row with its level and position. Lists for a character put the worn piece
 * first and mark it, and the enhancement list for weapons relies on that mark. The last functions
 * keep a list in the columns of the work area, which must be filled before they are read.
 */
#include "party/inventory_lists.h"

#include <algorithm>

#include "data/tables/battle_items.h"
#include "data/tables/items.h"
#include "party/equipped_gear.h"
#include "party/gear.h"
#include "party/items.h"
#include "party/prices.h"
#include "party/roster.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

// Functions that build rows for the party's items.

int count_in_bag(const GameLib& app, int item) { return item_get(app, item); }

// The amount covers only the bag, so accessories being worn aren't counted. The level stays 0 and
// the position -1.
HaveItem item_row(const GameLib& app, int item) {
    return {.ItemId = item, .Amount = count_in_bag(app, item), .Price = GetItemPrice(item)};
}

/// Adds a row for each item in the bag for which `is_included` returns true. Not for weapons and
/// armour.
template <class Predicate>
void add_owned_items(const GameLib& app, HaveItems& rows, Predicate is_included) {
    // Rows come out in the order of the ids. Weapons and armour don't fit this scheme, because one
    // row for each id can't hold the level and position of every piece.
    for (int item = 0; item < item_count(); ++item)
        if (is_included(item) && count_in_bag(app, item) > 0) rows.push_back(item_row(app, item));
}

// `position` may be in the bag or one of the equipped positions. The amount keeps its default of
// 1, since a row stands for a single piece, and the price depends on that piece's level.
HaveItem piece_row(const GameLib& app, GearKind gear, int position) {
    const GearPiece piece = gear_piece_at(app, gear, position);
    const int level = gear_level(app, gear, position);
    return {.ItemId = piece.item,
            .Price = gear_price(piece.item, level),
            .Level = level,
            .LevelMax = GetSoubiLvMax(),
            .SoubiIndex = position};
}

/// Adds a row for each weapon or armour in the bag for which `is_included` returns true, in the
/// order of `sort_gear`.
template <class Predicate>
void add_bag_gear(const GameLib& app, HaveItems& rows, GearKind gear, Predicate is_included) {
    for (const int position : sorted_bag_positions(app, gear))
        if (is_included(gear_piece_at(app, gear, position)))
            rows.push_back(piece_row(app, gear, position));
}

bool accept_any(const GearPiece&) { return true; }

// Worn pieces are stored after `kFirstEquippedPosition`, one for each character and kind of gear.
// A negative item means that nothing is worn.
bool has_gear_equipped(const GameLib& app, GearKind gear, CharacterId character) {
    return gear_piece_at(app, gear, kFirstEquippedPosition + character).item >= 0;
}

HaveItems owned_gear_rows(const GameLib& app, GearKind gear) {
    HaveItems rows;
    // Goes through the party slots, not all characters, so gear worn by someone outside the party
    // isn't listed. An empty slot has a negative character id and is skipped before the id is used
    // to compute a position.
    for (int i = 0; i < saved::party_slots.count; ++i) {
        const int character = GetCharaID(app, i);
        if (character >= 0 && has_gear_equipped(app, gear, character))
            rows.push_back(piece_row(app, gear, kFirstEquippedPosition + character));
    }
    add_bag_gear(app, rows, gear, accept_any);
    return rows;
}

HaveItems equippable_gear_rows(const GameLib& app, GearKind gear, CharacterId character) {
    HaveItems rows;
    if (has_gear_equipped(app, gear, character)) {
        rows.push_back(piece_row(app, gear, kFirstEquippedPosition + character));
        // `SoubiIndex` still tells where the piece is; this only marks the row as worn. Rows from
        // the bag keep 0 here.
        rows.back().ItemIndex = kEquippedItemIndex;
    }
    add_bag_gear(app, rows, gear, [&](const GearPiece& piece) {
        return CanSoubiChara(character, piece.item) &&
               !encountSoubiCheck(app, piece.item, character);
    });
    return rows;
}

/// Whether a piece can be used up to enhance another one. Favourites can't.
bool can_be_material(const GameLib& app, GearKind gear, const GearPiece& piece) {
    return get_gear_param(app, gear, piece.data_id, gear_field::favourite_mark) == 0;
}

// Enhancers must be tested before supplies, because their ids (41 to 58) lie within the range of
// ordinary items (0 to 65): item 45 would otherwise count as a supply. Gems (59 to 61) do end up
// in supplies.
int received_category_of(int item) {
    if (IsKyoukaItem(item)) return received_category::enhancers;
    if (IsShouhiItem(item)) return received_category::supplies;
    if (IsWeapon(item)) return received_category::weapons;
    if (IsArmor(item)) return received_category::armour;
    return IsAce(item) ? received_category::accessories : received_category::key_items;
}

/// Returns the row for a weapon or armour that the player has just received. `position` is -1 if it
/// didn't fit into the bag.
HaveItem received_gear_row(const GameLib& app, int item, int position) {
    // Without a position there is no piece to read, so the level and price stay 0 and `SoubiIndex`
    // stays -1. The item id is therefore set separately below.
    HaveItem row = position < 0 ? HaveItem{} : piece_row(app, gear_kind(item), position);
    row.ItemId = item;
    row.Rarity = -1;
    row.ShopHensu = 0;
    return row;
}

/// Adds received items to the row of the same item, or to a new row.
void add_received_amount(HaveItems& rows, int item, int amount) {
    // Receiving 2 and later 3 of the same item gives one row with the amount 5, at the place of
    // the first. Gear in the same list never matches, as its ids are in other ranges.
    const auto existing_row = std::ranges::find(rows, item, &HaveItem::ItemId);
    if (existing_row != rows.end())
        existing_row->Amount += amount;
    else
        rows.push_back({.ItemId = item, .Amount = amount});
}

}  // namespace

HaveItems GetItemUseList(const GameLib& app) {
    HaveItems rows;
    // Each pass goes through all ids, so both halves are in the order of the ids. Gems are never
    // usable and come in the second pass.
    for (const bool usable : {true, false}) {  // usable items come first
        add_owned_items(app, rows, [&](int item) {
            return IsShouhiItem(item) && !IsKyoukaItem(item) && IsUseItem(item) == usable;
        });
    }
    return rows;
}

HaveItems GetItemKyoukaList(const GameLib& app) {
    HaveItems rows;
    add_owned_items(app, rows, IsKyoukaItem);
    // A stable partition is needed to keep the order of the ids within both halves.
    std::ranges::stable_partition(rows, IsUseItem, &HaveItem::ItemId);  // usable items come first
    return rows;
}

HaveItems GetItemEveList(const GameLib& app) {
    HaveItems rows;
    add_owned_items(app, rows, is_key_item);
    return rows;
}

HaveItems GetItemWepList(const GameLib& app) { return owned_gear_rows(app, GearKind::weapon); }
HaveItems GetItemAmrList(const GameLib& app) { return owned_gear_rows(app, GearKind::armour); }

HaveItems GetItemAceList(const GameLib& app) {
    HaveItems rows;
    add_owned_items(app, rows, IsAce);
    return rows;
}

HaveItems GetEquipWeaList(const GameLib& app, CharacterId character) {
    return equippable_gear_rows(app, GearKind::weapon, character);
}
HaveItems GetEquipArmList(const GameLib& app, CharacterId character) {
    return equippable_gear_rows(app, GearKind::armour, character);
}

HaveItems GetEquipAceList(const GameLib& app, CharacterId character, int accessory_slot) {
    HaveItems rows;
    const int equipped =
        accessory_slot == 0 ? GetCharaAce(app, character) : GetCharaAce2(app, character);
    // The worn accessory isn't part of the count in the bag, so it needs its own row. If the bag
    // holds more of the same item, that item can appear a second time below.
    if (equipped >= 0)
        rows.push_back(
            {.ItemId = equipped, .ItemIndex = kEquippedItemIndex, .Price = GetItemPrice(equipped)});
    const int trait = accessory_slot == 0 ? item_trait::accessory1 : item_trait::accessory2;
    add_owned_items(app, rows, [&](int item) {
        // An accessory is listed only if its traits allow this slot, even if the character could
        // wear it in the other one.
        return IsAce(item) && GDAT::item_dat_tbl[item].traits & trait &&
               CanSoubiChara(character, item) && CanAceSoubiTwo(app, character, item);
    });
    return rows;
}

HaveItems GetCustomWepList(const GameLib& app, CharacterId character) {
    HaveItems rows = equippable_gear_rows(app, GearKind::weapon, character);
    // The worn piece can only be the first row. The test for an empty list has to come first,
    // since `front` needs a row.
    const bool has_worn_piece = !rows.empty() && rows.front().ItemIndex == kEquippedItemIndex;
    if (!has_worn_piece) return rows;
    // For a character outside the party, the worn piece is dropped, and only pieces from the bag
    // remain.
    if (IsChrInParty(app, character))
        rows.front().ItemIndex = 0;  // list the worn piece like any other
    else
        rows.erase(rows.begin());
    return rows;
}

HaveItems GetCustomArmList(const GameLib& app) { return owned_gear_rows(app, GearKind::armour); }

HaveItems GetKyoukaWepList(const GameLib& app, CharacterId character) {
    HaveItems rows;
    // Only the bag is searched, so a piece that someone is wearing is never offered as material.
    add_bag_gear(app, rows, GearKind::weapon, [&](const GearPiece& piece) {
        return CanSoubiChara(character, piece.item) &&
               can_be_material(app, GearKind::weapon, piece);
    });
    return rows;
}

HaveItems GetKyoukaArmList(const GameLib& app) {
    HaveItems rows;
    add_bag_gear(app, rows, GearKind::armour, [&](const GearPiece& piece) {
        return can_be_material(app, GearKind::armour, piece);
    });
    return rows;
}

HaveItems GetBtlHaveItemList(const GameLib& app, int tab) {
    HaveItems rows;
    add_owned_items(app, rows, [&](int item) {
        // Leaves before the battle table is read, so that only ids of ordinary items are used as
        // its index.
        if (!IsShouhiItem(item)) return false;
        // One shared bit with the tab's first mask is enough to be listed, but one shared bit with
        // its second mask excludes the item again. With the masks 6 and 1, effects of 2 would be
        // listed and effects of 3 wouldn't. `tab` isn't checked and must be a valid index of both
        // tables.
        const int effects = GDAT::btlItemDataTbl[item].effects;
        return GDAT::item_dat_tbl[item].traits & item_trait::battle_use &&
               effects & GDAT::btl_tab_item_type[tab] &&
               !(effects & GDAT::btl_tab_item_remove_type[tab]);
    });
    return rows;
}

HaveItems GetHatakeItemList(const GameLib& app, bool only_items_in_bag, int category) {
    HaveItems rows;
    for (std::size_t i = 0; i < static_cast<std::size_t>(app.get_item_cnt); ++i) {
        const int item = app.getItem[i];
        if (category != received_category::all && category != received_category_of(item)) continue;
        if (IsWeapon(item) || IsArmor(item)) {
            // The position arrays use the same index as the received items. Each piece gets its
            // own row, even if the same weapon was received twice.
            const int position = IsWeapon(item) ? app.getWepSetIdx[i] : app.getAmrSetIdx[i];
            if (position >= 0 || !only_items_in_bag)
                rows.push_back(received_gear_row(app, item, position));
        } else if (app.getItemCount[i] != 0 || !only_items_in_bag) {
            // If items that didn't fit are wanted too, this can add a row with the amount 0.
            add_received_amount(rows, item, app.getItemCount[i]);
        }
    }
    return rows;
}

// Only these six fields are stored. Others, such as `ItemIndex`, `LevelMax` and `Rarity`, are back
// at their defaults when the list is read. The columns are the ones that `lay_out` fills, so
// either call replaces the other's list.
void set_listed_items(GameLib& app, const HaveItems& items) {
    Wk& wk = app.sys->wk;
    wk.get_item_list_cnt = static_cast<int>(items.size());
    const auto fill = [&](std::vector<int>& column, int HaveItem::*field) {
        column.clear();
        for (const HaveItem& item : items) column.push_back(item.*field);
    };
    fill(wk.get_item_list, &HaveItem::ItemId);
    fill(wk.get_item_list_num, &HaveItem::Amount);
    fill(wk.get_item_list_price, &HaveItem::Price);
    fill(wk.get_item_list_add, &HaveItem::Level);
    fill(wk.get_item_list_soubi_idx, &HaveItem::SoubiIndex);
    fill(wk.get_item_list_shop_hensu_idx, &HaveItem::ShopHensu);
}

HaveItems listed_items(const GameLib& app) {
    const Wk& wk = app.sys->wk;
    HaveItems items;
    for (int i = 0; i < wk.get_item_list_cnt; ++i) {
        items.push_back({.ItemId = wk.get_item_list[i],
                         .Amount = wk.get_item_list_num[i],
                         .Price = wk.get_item_list_price[i],
                         .Level = wk.get_item_list_add[i],
                         .SoubiIndex = wk.get_item_list_soubi_idx[i],
                         .ShopHensu = wk.get_item_list_shop_hensu_idx[i],
                         .ListIndex = i});
    }
    return items;
}

HaveItems listed_items_in(const GameLib& app, ItemGroup group) {
    HaveItems items = listed_items(app);
    // The rows already have their `ListIndex` from the full list, so it still points to the right
    // row of the work area after others are removed.
    std::erase_if(items, [&](const HaveItem& item) { return GetItemGrp(item.ItemId) != group; });
    return items;
}

}  // namespace seirinki
