#include "party/shop_stock.h"

#include <algorithm>

#include "common/random.h"
#include "data/tables/shops.h"
#include "party/found_gear.h"
#include "party/items.h"
#include "party/story.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

/// Returns the flag that says whether a piece has been sold.
Place sold_mark(Gear gear, int stock) {
    const PlaceTable& marks =
        gear == Gear::weapon ? place::weapon_shop_sold : place::armour_shop_sold;
    return stock < 0 ? Place{} : marks(stock / kStockPerShop, stock % kStockPerShop);
}

/// Picks a random item and removes it from the pool, unless it is the last one. This way an item is
/// only repeated when there are no others left.
int draw(GameLib& app, std::vector<int>& pool) {
    const auto chosen = pool.begin() + srnd(app) % static_cast<int>(pool.size());
    const int item = *chosen;
    if (pool.size() > 1) pool.erase(chosen);
    return item;
}

}  // namespace

std::vector<int> stock_candidates(const GameLib& app, Gear gear) {
    const int ranks = StoryShopRankGet(app) | GDAT::ittenmono_shop_tbl[StoryShopRankIdxGet(app)];
    std::vector<int> items;
    for (int item = kFirstWeapon; item < kFirstAccessory; ++item)
        if (is_gear(gear, item) && GDAT::item_shop_tbl[item] & ranks) items.push_back(item);
    return items;
}

void shop_random_reset(GameLib& app, Gear gear) {
    constexpr int kRarity = 1, kLevelSpread = 20;
    const std::vector<int> candidates = stock_candidates(app, gear);
    if (candidates.empty()) return;
    for (int shop = 0; shop < kStockShops; ++shop) {
        const int level = get(app, place::level_index[0]) + srnd(app) % kLevelSpread;
        std::vector<int> pool = candidates;
        for (int i = 0; i < kStockPerShop; ++i) {
            const int stock = shop * kStockPerShop + i, item = draw(app, pool);
            set_stock_gear(app, gear, stock, item, found_level(app, {item, level, kRarity}));
            set(app, sold_mark(gear, stock), 0);
        }
    }
}

void shop_random_zakka_reset(GameLib& app) {
    for (int i = 0; i < place::general_goods_sold.count; ++i)
        set(app, place::general_goods_sold[i], 0);
}

int GetMapShopLvTblIdx(MapNo map) {
    for (int shop = 0; shop < GDAT::map_shop_lv_tbl.size(); ++shop)
        if (GDAT::map_shop_lv_tbl[shop].map == map) return shop;
    return 0;
}

std::vector<int> stock_of_shop(const GameLib& app, Gear gear, int shop) {
    std::vector<int> positions;
    for (int i = 0; i < kStockPerShop; ++i) {
        const int position = kBagPlaces + shop * kStockPerShop + i;
        if (piece_at(app, gear, position).record > 0) positions.push_back(position);
    }
    return positions;
}

bool is_stock_outdated(const GameLib& app, Gear gear) {
    const std::vector<int> now = stock_candidates(app, gear);
    for (int i = 0; i < kStockShops * kStockPerShop; ++i) {
        const Piece piece = piece_at(app, gear, kBagPlaces + i);
        if (piece.record <= 0 || std::ranges::find(now, piece.item) == now.end()) return true;
    }
    return false;
}

bool is_stock_sold(const GameLib& app, Gear gear, int position) {
    return get(app, sold_mark(gear, position - kBagPlaces)) != 0;
}
void mark_stock_sold(GameLib& app, Gear gear, int position) {
    set(app, sold_mark(gear, position - kBagPlaces), 1);
}

}  // namespace seirinki
