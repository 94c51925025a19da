#include "ui/data/work_goods.h"

#include <algorithm>

#include "data/tables/pastimes.h"
#include "data/tables/shops.h"
#include "party/gear.h"
#include "party/items.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

struct Entry {
    int item;
    int count = 1, price = 0, level = 0;
    int position = 0;  ///< of a piece in the bag
};
using Entries = std::vector<Entry>;

void put_into_work_area(GameLib& app, const Entries& entries, int mark) {
    Wk& wk = app.sys->wk;
    wk.get_item_list_cnt = static_cast<int>(entries.size());
    const auto fill = [&](std::vector<int>& column, int Entry::*part) {
        column.clear();
        for (const Entry& entry : entries) column.push_back(entry.*part);
    };
    fill(wk.get_item_list, &Entry::item);
    fill(wk.get_item_list_num, &Entry::count);
    fill(wk.get_item_list_price, &Entry::price);
    fill(wk.get_item_list_add, &Entry::level);
    fill(wk.get_item_list_soubi_idx, &Entry::position);
    wk.get_item_list_shop_hensu_idx.assign(entries.size(), mark);
}

/// Items from `first` to `end` that are held and worth something.
template <class Worth>
void add_items(const GameLib& app, Entries& entries, int first, int end, Worth worth) {
    for (int item = first; item < end; ++item) {
        const int count = get_have_item_num(app, item, true), price = worth(item);
        if (count > 0 && price > 0) entries.push_back({item, count, price});
    }
}

/// Pieces in the bag that aren't locked and are worth something.
template <class Worth>
void add_bag(const GameLib& app, Entries& entries, Gear gear, Worth worth) {
    for (int position = 0; position < kBagPlaces; ++position) {
        const Piece piece = piece_at(app, gear, position);
        if (piece.item < 0) return;
        const int price = worth(piece.item);
        if (price <= 0 || get_gear_param(app, gear, piece.record, gear_part::lock) != 0) continue;
        const int level = gear_level(app, gear, position);
        entries.push_back({piece.item, 1, price, level, position});
    }
}

/// What an exchange gives for an item.
int price_at(const List<CoinGood>& exchange, int item) {
    const auto good = std::ranges::find(exchange, item, &CoinGood::item);
    return good == exchange.end() ? 0 : good->price;
}

}  // namespace

void SetMyItemList(GameLib& app, Sale sale) {
    Entries entries;
    switch (sale) {
        case Sale::items:
            add_items(app, entries, 0, kFirstWeapon, GetItemPrice);
            add_items(app, entries, kFirstAccessory, kItems, GetItemPrice);
            break;
        case Sale::gear:
            add_bag(app, entries, Gear::weapon, GetItemPrice);
            add_bag(app, entries, Gear::armour, GetItemPrice);
            break;
        case Sale::accessories_for_coins:
            add_items(app, entries, kFirstAccessory, kItems,
                      [](int item) { return price_at(GDAT::item_guild_shop_tbl, item); });
            break;
        case Sale::valuables_for_tickets:
            add_items(app, entries, kFirstKeyItem, kItems,
                      [](int item) { return price_at(GDAT::item_tiketto_shop_tbl, item); });
            break;
    }
    put_into_work_area(app, entries, -1);
}

void SetEnaziTuboItemList(GameLib& app) {
    const auto points = [](int item) { return GDAT::item_enazi_tubo_point_tbl[item]; };
    Entries entries;
    add_items(app, entries, 0, kFirstWeapon, points);
    for (const Gear gear : {Gear::weapon, Gear::armour}) add_bag(app, entries, gear, points);
    for (Entry& piece : entries) piece.price += piece.level;
    add_items(app, entries, kFirstAccessory, kFirstKeyItem, points);
    put_into_work_area(app, entries, 0);
}

HaveItems GetEnaziTuboList(const GameLib& app, XdGUI::EItemType type) {
    using enum XdGUI::EItemType;
    const Wk& wk = app.sys->wk;
    HaveItems rows;
    for (std::size_t i = 0; i < static_cast<std::size_t>(wk.get_item_list_cnt); ++i) {
        const int item = wk.get_item_list[i];
        const bool piece = IsWeapon(item) || IsArmor(item);
        const auto tab = IsWeapon(item)        ? ComposterWep
                         : IsArmor(item)       ? ComposterArm
                         : item < kFirstWeapon ? ComposterSupplies
                                               : ComposterOrnament;
        if (tab != type) continue;
        const int amount = piece ? wk.get_item_list_soubi_idx[i] : wk.get_item_list_num[i];
        rows.push_back({.ItemId = item,
                        .Amount = amount,
                        .ItemIndex = piece ? amount : item,
                        .Price = wk.get_item_list_price[i],
                        .Level = wk.get_item_list_add[i],
                        .LevelMax = piece ? GetSoubiLvMax() : 0,
                        .ListIndex = static_cast<int>(i)});
    }
    return rows;
}

}  // namespace seirinki
