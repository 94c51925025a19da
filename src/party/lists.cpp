/*
 * Turns the party's bag, worn gear and newly found items into rows. Ordinary items are counted by
 * id in `add_held`, while each weapon or armour gets its own row from `piece_row`, so the list
 * functions differ mainly in their filter and in what they put first. Gear is addressed by
 * position: `sorted_bag` gives those of the bag, and a worn piece is at `kWornFrom` plus its
 * wearer's number. `lay_out` splits rows into columns in `Wk`, and has to run before `all_goods`
 * and `goods_of` read them back.
 */
#include "party/lists.h"

#include <algorithm>

#include "data/tables/battle_items.h"
#include "data/tables/items.h"
#include "party/gear.h"
#include "party/items.h"
#include "party/prices.h"
#include "party/roster.h"
#include "party/worn.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

// Functions that build rows for the party's items.

int held(const GameLib& app, int item) { return get_have_item_num(app, item, true); }

HaveItem item_row(const GameLib& app, int item) {
    return {.ItemId = item, .Amount = held(app, item), .Price = GetItemPrice(item)};
}

/// Adds a row for each item in the bag for which `fits` returns true. Not for weapons and armour.
template <class Fits>
void add_held(const GameLib& app, HaveItems& rows, Fits fits) {
    // Walking the ids upwards gives the rows in id order. Items with a count of 0 get no row.
    for (int item = 0; item < item_count(); ++item)
        if (fits(item) && held(app, item) > 0) rows.push_back(item_row(app, item));
}

// Takes bag and worn positions alike, but the position must hold a piece, so callers check that
// first. `Amount` stays 1 because each piece has its own row.
HaveItem piece_row(const GameLib& app, Gear gear, int position) {
    const Piece piece = piece_at(app, gear, position);
    const int level = gear_level(app, gear, position);
    return {.ItemId = piece.item,
            .Price = gear_price(piece.item, level),
            .Level = level,
            .LevelMax = GetSoubiLvMax(),
            .SoubiIndex = position};
}

/// Adds a row for each weapon or armour in the bag for which `fits` returns true, in the order of
/// `sort_gear`.
template <class Fits>
void add_bag(const GameLib& app, HaveItems& rows, Gear gear, Fits fits) {
    for (const int position : sorted_bag(app, gear))
        if (fits(piece_at(app, gear, position))) rows.push_back(piece_row(app, gear, position));
}

bool any(const Piece&) { return true; }

bool wears(const GameLib& app, Gear gear, CharacterNo character) {
    return piece_at(app, gear, kWornFrom + character).item >= 0;
}

// Lists worn pieces first, in the order of the party slots, then the bag. Gear worn by a character
// who is in no party slot is left out.
HaveItems owned(const GameLib& app, Gear gear) {
    HaveItems rows;
    for (int i = 0; i < place::party_slots.count; ++i) {
        const int character = GetCharaID(app, i);
        // An empty slot gives a negative number, which must be ruled out before `wears` turns it
        // into a position below `kWornFrom`.
        if (character >= 0 && wears(app, gear, character))
            rows.push_back(piece_row(app, gear, kWornFrom + character));
    }
    add_bag(app, rows, gear, any);
    return rows;
}

HaveItems wearable(const GameLib& app, Gear gear, CharacterNo character) {
    HaveItems rows;
    // The worn piece skips the filter below and comes first with the mark `kWornNow`.
    // `GetCustomWepList` relies on both.
    if (wears(app, gear, character)) {
        rows.push_back(piece_row(app, gear, kWornFrom + character));
        rows.back().ItemIndex = kWornNow;
    }
    add_bag(app, rows, gear, [&](const Piece& piece) {
        return CanSoubiChara(character, piece.item) &&
               !encountSoubiCheck(app, piece.item, character);
    });
    return rows;
}

bool is_free(const GameLib& app, Gear gear, const Piece& piece) {
    return get_gear_param(app, gear, piece.record, gear_part::lock) == 0;
}

/// Returns the category of an item in the lists of the thaw room.
int category_of(int item) {
    // The order of the tests decides: an enhancer with an id of 61 or less gets 1, not 0. Item 61
    // gets 0 if it isn't an enhancer, and what no test matches gets 5.
    if (IsKyoukaItem(item)) return 1;
    if (item <= 61) return 0;
    if (IsWeapon(item)) return 2;
    if (IsArmor(item)) return 3;
    return IsAce(item) ? 4 : 5;
}

}  // namespace

HaveItems GetItemUseList(const GameLib& app) {
    HaveItems rows;
    // Two passes over the bag put the usable items before the others, each half in id order.
    for (const bool usable : {true, false}) {
        add_held(app, rows, [&](int item) {
            return IsShouhiItem(item) && !IsKyoukaItem(item) && IsUseItem(item) == usable;
        });
    }
    return rows;
}

HaveItems GetItemKyoukaList(const GameLib& app) {
    HaveItems rows;
    add_held(app, rows, IsKyoukaItem);
    // Moves the usable items to the front. The partition has to be stable to keep the id order
    // inside both halves.
    std::ranges::stable_partition(rows, IsUseItem, &HaveItem::ItemId);
    return rows;
}

HaveItems GetItemEveList(const GameLib& app) {
    HaveItems rows;
    add_held(app, rows, is_key_item);
    return rows;
}

HaveItems GetItemWepList(const GameLib& app) { return owned(app, Gear::weapon); }
HaveItems GetItemAmrList(const GameLib& app) { return owned(app, Gear::armour); }

HaveItems GetItemAceList(const GameLib& app) {
    HaveItems rows;
    add_held(app, rows, IsAce);
    return rows;
}

HaveItems GetEquipWeaList(const GameLib& app, CharacterNo character) {
    return wearable(app, Gear::weapon, character);
}
HaveItems GetEquipArmList(const GameLib& app, CharacterNo character) {
    return wearable(app, Gear::armour, character);
}

HaveItems GetEquipAceList(const GameLib& app, CharacterNo character, int accessory_slot) {
    HaveItems rows;
    const int worn =
        accessory_slot == 0 ? GetCharaAce(app, character) : GetCharaAce2(app, character);
    if (worn >= 0)
        rows.push_back({.ItemId = worn, .ItemIndex = kWornNow, .Price = GetItemPrice(worn)});
    // Slot 0 takes items with the trait `accessory1`; any other slot number counts as the second
    // and needs `accessory2`.
    const int trait = accessory_slot == 0 ? item_trait::accessory1 : item_trait::accessory2;
    add_held(app, rows, [&](int item) {
        return IsAce(item) && GDAT::item_dat_tbl[item].traits & trait &&
               CanSoubiChara(character, item) && CanAceSoubiTwo(app, character, item);
    });
    return rows;
}

HaveItems GetCustomWepList(const GameLib& app, CharacterNo character) {
    HaveItems rows = wearable(app, Gear::weapon, character);
    if (rows.empty() || rows.front().ItemIndex != kWornNow) return rows;
    // The worn weapon loses its mark and is listed like the others. It is dropped if
    // `hen_tairetu_idx_get` gives a negative index for the character.
    rows.front().ItemIndex = 0;
    if (hen_tairetu_idx_get(app, character) < 0) rows.erase(rows.begin());
    return rows;
}

HaveItems GetCustomArmList(const GameLib& app) { return owned(app, Gear::armour); }

HaveItems GetKyoukaWepList(const GameLib& app, CharacterNo character) {
    HaveItems rows;
    add_bag(app, rows, Gear::weapon, [&](const Piece& piece) {
        return CanSoubiChara(character, piece.item) && is_free(app, Gear::weapon, piece);
    });
    return rows;
}

HaveItems GetKyoukaArmList(const GameLib& app) {
    HaveItems rows;
    add_bag(app, rows, Gear::armour,
            [&](const Piece& piece) { return is_free(app, Gear::armour, piece); });
    return rows;
}

HaveItems GetBtlHaveItemList(const GameLib& app, int tab) {
    HaveItems rows;
    add_held(app, rows, [&](int item) {
        if (!IsShouhiItem(item)) return false;
        const int effects = GDAT::btlItemDataTbl[item].effects;
        // An item needs the battle trait, at least one effect bit of the tab and none of the tab's
        // excluded bits. With wanted bits 0110 and excluded bits 1000, effects 0010 pass, but 1010
        // don't.
        return GDAT::item_dat_tbl[item].traits & item_trait::battle_use &&
               effects & GDAT::btl_tab_item_type[tab] &&
               !(effects & GDAT::btl_tab_item_remove_type[tab]);
    });
    return rows;
}

HaveItems GetHatakeItemList(const GameLib& app, bool only_stored, int category) {
    HaveItems rows;
    for (std::size_t i = 0; i < static_cast<std::size_t>(app.get_item_cnt); ++i) {
        const int item = app.getItem[i], kind = category_of(item);
        if (category != -1 && category != kind) continue;
        if (kind == 2 || kind == 3) {
            const Gear gear = kind == 2 ? Gear::weapon : Gear::armour;
            const int position = gear == Gear::weapon ? app.getWepSetIdx[i] : app.getAmrSetIdx[i];
            if (only_stored && position < 0) continue;
            // A piece that didn't fit into the bag has no record.
            HaveItem row = position < 0 ? HaveItem{} : piece_row(app, gear, position);
            // Without this, the empty row of a piece that has no position would name item 0, which
            // is a real item.
            row.ItemId = item;
            row.Rarity = -1;
            row.ShopHensu = 0;
            rows.push_back(row);
            continue;
        }
        if (only_stored && app.getItemCount[i] == 0) continue;
        // Equal ordinary items are merged: finds of 3 and 2 give one row with 5. Gear has left the
        // loop body before this, so each piece keeps its own row.
        const auto same = std::ranges::find(rows, item, &HaveItem::ItemId);
        if (same != rows.end())
            same->Amount += app.getItemCount[i];
        else
            rows.push_back({.ItemId = item, .Amount = app.getItemCount[i]});
    }
    return rows;
}

// Stores six fields of each row; the others, such as `LevelMax` and `Max`, have their defaults
// again in `all_goods`. Count and columns must be replaced together, because `all_goods` reads
// that many entries from each column.
void lay_out(GameLib& app, const HaveItems& goods) {
    Wk& wk = app.sys->wk;
    wk.get_item_list_cnt = static_cast<int>(goods.size());
    const auto fill = [&](std::vector<int>& column, int HaveItem::*part) {
        column.clear();
        for (const HaveItem& good : goods) column.push_back(good.*part);
    };
    fill(wk.get_item_list, &HaveItem::ItemId);
    fill(wk.get_item_list_num, &HaveItem::Amount);
    fill(wk.get_item_list_price, &HaveItem::Price);
    fill(wk.get_item_list_add, &HaveItem::Level);
    fill(wk.get_item_list_soubi_idx, &HaveItem::SoubiIndex);
    fill(wk.get_item_list_shop_hensu_idx, &HaveItem::ShopHensu);
}

HaveItems all_goods(const GameLib& app) {
    const Wk& wk = app.sys->wk;
    HaveItems goods;
    for (int i = 0; i < wk.get_item_list_cnt; ++i) {
        goods.push_back({.ItemId = wk.get_item_list[i],
                         .Amount = wk.get_item_list_num[i],
                         .Price = wk.get_item_list_price[i],
                         .Level = wk.get_item_list_add[i],
                         .SoubiIndex = wk.get_item_list_soubi_idx[i],
                         .ShopHensu = wk.get_item_list_shop_hensu_idx[i],
                         .ListIndex = i});
    }
    return goods;
}

HaveItems goods_of(const GameLib& app, ItemGroup group) {
    HaveItems goods = all_goods(app);
    // `ListIndex` still points into the full list after the filter: if goods 0 and 2 are the
    // weapons, their rows keep 0 and 2.
    std::erase_if(goods, [&](const HaveItem& good) { return GetItemGrp(good.ItemId) != group; });
    return goods;
}

}  // namespace seirinki
