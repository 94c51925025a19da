/*
 * Fills the random weapon and armour stock of the shops and answers questions about it. A refill
 * collects the items that fit the story, draws pieces for each shop from its own copy of that
 * pool, and clears their sold flags. Stock is numbered in two ways: a stock slot counts from 0
 * across all shops, and a position is the same number plus `kBagSlots`. Sold flags are found by
 * stock slot and gear pieces by position, so the functions that take a position subtract
 * `kBagSlots` first.
 */
#include "party/shop_stock.h"

#include <algorithm>

#include "common/random.h"
#include "data/tables/shops.h"
#include "party/items.h"
#include "party/new_gear.h"
#include "party/story_points.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

/// Returns the flag that says whether a piece has been sold.
SavedValue sold_flag(GearKind gear, int stock_slot) {
    const SavedTable& flags =
        gear == GearKind::weapon ? saved::weapon_shop_sold : saved::armour_shop_sold;
    // With three pieces per shop, slot 7 is place 1 of shop 2. A position inside the bag gives a
    // negative slot and so an empty value.
    return stock_slot < 0 ? SavedValue{}
                          : flags(stock_slot / kStockPerShop, stock_slot % kStockPerShop);
}

/// Picks a random item and removes it from the pool, unless it is the last one. This way an item is
/// only repeated when there are no others left.
int take_random_item(GameLib& app, std::vector<int>& pool) {
    // The pool must not be empty, because the remainder by its size would divide by zero.
    const auto chosen = pool.begin() + srnd(app) % static_cast<int>(pool.size());
    const int item = *chosen;
    // With two candidates and three places, the third place repeats the second.
    if (pool.size() > 1) pool.erase(chosen);
    return item;
}

}  // namespace

std::vector<int> stock_candidates(const GameLib& app, GearKind gear) {
    // The current stage of the story and the one before it.
    const int story_stages =
        StoryShopRankGet(app) | GDAT::ittenmono_shop_tbl[StoryShopRankIdxGet(app)];
    std::vector<int> items;
    // An item qualifies if its mask shares at least one bit with `story_stages`.
    for (int item = kFirstWeapon; item < kFirstAccessory; ++item)
        if (is_gear_of_kind(gear, item) && GDAT::item_shop_tbl[item] & story_stages)
            items.push_back(item);
    return items;
}

void shop_random_reset(GameLib& app, GearKind gear) {
    constexpr int kRarity = 1, kLevelSpread = 20;
    const std::vector<int> candidates = stock_candidates(app, gear);
    // Without candidates the old stock stays as it is.
    if (candidates.empty()) return;
    for (int shop = 0; shop < kStockShops; ++shop) {
        // Drawn once per shop, so its three pieces share the same enemy level.
        const int level = get(app, saved::level_index[0]) + srnd(app) % kLevelSpread;
        std::vector<int> pool = candidates;
        for (int i = 0; i < kStockPerShop; ++i) {
            const int stock_slot = shop * kStockPerShop + i, item = take_random_item(app, pool);
            const NewGear piece{.item = item, .enemy_level = level, .rarity = kRarity};
            set_stock_gear(app, gear, stock_slot, item, random_gear_level(app, piece));
            set(app, sold_flag(gear, stock_slot), 0);
        }
    }
}

void shop_random_zakka_reset(GameLib& app) {
    for (int i = 0; i < saved::general_goods_sold.count; ++i)
        set(app, saved::general_goods_sold[i], 0);
}

int GetMapShopLvTblIdx(MapId map) {
    for (int shop = 0; shop < GDAT::map_shop_lv_tbl.size(); ++shop)
        if (GDAT::map_shop_lv_tbl[shop].map == map) return shop;
    return 0;
}

std::vector<int> shop_stock_positions(const GameLib& app, GearKind gear, int shop) {
    std::vector<int> positions;
    for (int i = 0; i < kStockPerShop; ++i) {
        // Shop 2 has the positions from `kBagSlots` + 6 to `kBagSlots` + 8.
        const int position = kBagSlots + shop * kStockPerShop + i;
        if (gear_piece_at(app, gear, position).data_id > 0) positions.push_back(position);
    }
    return positions;
}

bool is_stock_outdated(const GameLib& app, GearKind gear) {
    const std::vector<int> available = stock_candidates(app, gear);
    for (int i = 0; i < kStockShops * kStockPerShop; ++i) {
        // Sold flags play no part here, so a sold piece counts like an unsold one.
        const GearPiece piece = gear_piece_at(app, gear, kBagSlots + i);
        if (piece.data_id <= 0 || std::ranges::find(available, piece.item) == available.end())
            return true;
    }
    return false;
}

bool is_stock_sold(const GameLib& app, GearKind gear, int position) {
    return get(app, sold_flag(gear, position - kBagSlots)) != 0;
}
void mark_stock_sold(GameLib& app, GearKind gear, int position) {
    set(app, sold_flag(gear, position - kBagSlots), 1);
}

}  // namespace seirinki
