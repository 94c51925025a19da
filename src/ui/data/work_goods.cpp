/*
 * Lists what can be put into the pot and hands it out again by tab. SetEnaziTuboItemList gathers
 * supplies, weapons, armour and accessories in that order, prices them in points, and passes them
 * to lay_out. GetEnaziTuboList then reads the parallel arrays in the work area, so the list must
 * have been set before a tab is requested, and set again when the player's belongings change.
 */
#include "ui/data/work_goods.h"

#include <algorithm>

#include "data/tables/pastimes.h"
#include "data/tables/shops.h"
#include "party/gear.h"
#include "party/goods.h"
#include "party/items.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

/// Items from `first` to `end` that are held and worth something.
template <class Worth>
void add_items(const GameLib& app, std::vector<Good>& entries, int first, int end, Worth worth) {
    for (int item = first; item < end; ++item) {
        const int count = get_have_item_num(app, item, true), price = worth(item);
        if (count > 0 && price > 0)
            entries.push_back({.item = item, .count = count, .price = price});
    }
}

/// Pieces in the bag that aren't locked and are worth something.
template <class Worth>
void add_bag(const GameLib& app, std::vector<Good>& entries, Gear gear, Worth worth) {
    for (int position = 0; position < kBagPlaces; ++position) {
        const Piece piece = piece_at(app, gear, position);
        // The first empty place ends the search, so the bag has to be filled without gaps.
        if (piece.item < 0) return;
        const int price = worth(piece.item);
        // The price is tested before levels are added, so a piece that is worth nothing stays out
        // whatever its level.
        if (price <= 0 || get_gear_param(app, gear, piece.record, gear_part::lock) != 0) continue;
        const int level = gear_level(app, gear, position);
        entries.push_back(
            {.item = piece.item, .price = price, .level = level, .position = position});
    }
}

}  // namespace

void SetEnaziTuboItemList(GameLib& app) {
    const auto points = [](int item) { return GDAT::item_enazi_tubo_point_tbl[item]; };
    std::vector<Good> entries;
    add_items(app, entries, 0, kFirstWeapon, points);
    for (const Gear gear : {Gear::weapon, Gear::armour}) add_bag(app, entries, gear, points);
    // Each level adds a point: a piece worth 10 at level 5 gives 15. This runs before the
    // accessories are added, so their price stays as in the table.
    for (Good& piece : entries) piece.price += piece.level;
    add_items(app, entries, kFirstAccessory, kFirstKeyItem, points);
    lay_out(app, entries);
}

HaveItems GetEnaziTuboList(const GameLib& app, XdGUI::EItemType type) {
    using enum XdGUI::EItemType;
    const Wk& wk = app.sys->wk;
    HaveItems rows;
    for (std::size_t i = 0; i < static_cast<std::size_t>(wk.get_item_list_cnt); ++i) {
        const int item = wk.get_item_list[i];
        const bool piece = IsWeapon(item) || IsArmor(item);
        // Gear is recognised first. Of the rest, numbers below the first weapon are supplies and
        // all others are ornaments.
        const auto tab = IsWeapon(item)        ? ComposterWep
                         : IsArmor(item)       ? ComposterArm
                         : item < kFirstWeapon ? ComposterSupplies
                                               : ComposterOrnament;
        if (tab != type) continue;
        // For gear, Amount and ItemIndex both hold the piece's index, not a count. For other
        // goods, Amount is the number held and ItemIndex the item's number.
        const int amount = piece ? wk.get_item_list_soubi_idx[i] : wk.get_item_list_num[i];
        // ListIndex is the place in the complete list, not in the tab, so a chosen row can be
        // traced back to the work area.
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
