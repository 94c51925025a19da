#pragma once

#include <vector>

#include "common/numbers.h"
#include "party/gear.h"

// Weapons and armour that the shops of twelve maps have besides their usual goods: three of each
// kind, drawn from what fits the story, every piece there once. They change when a script tells of
// new goods, and when the story has outgrown some of them.

namespace seirinki {

inline constexpr int kStockShops = 12, kStockPerShop = 3;

/// What the shops may offer now.
std::vector<int> stock_candidates(const GameLib& app, Gear gear);

/// New pieces for all shops.
void shop_random_reset(GameLib& app, Gear gear);
/// Nobody calls it yet.
inline void shop_random_wep_reset(GameLib& app) { shop_random_reset(app, Gear::weapon); }
/// Nobody calls it yet.
inline void shop_random_amr_reset(GameLib& app) { shop_random_reset(app, Gear::armour); }

/// The shop of a map; maps without one share the first.
int GetMapShopLvTblIdx(MapNo map);
/// Positions (`party/gear.h`) of what a shop offers, sold pieces included; empty before the first
/// roll.
std::vector<int> stock_of_shop(const GameLib& app, Gear gear, int shop);

/// Whether there is none yet, or something among it that no shop would offer now.
bool is_stock_outdated(const GameLib& app, Gear gear);

/// Whether the piece at a position has been bought.
bool is_stock_sold(const GameLib& app, Gear gear, int position);
void mark_stock_sold(GameLib& app, Gear gear, int position);

// Nobody calls these yet; each says what it is for.

/// General goods that are there only once are for sale again.
void shop_random_zakka_reset(GameLib& app);

}  // namespace seirinki
