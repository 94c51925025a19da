#pragma once

#include <vector>

#include "common/numbers.h"
#include "party/gear.h"

// Weapons and armour that the shops of twelve maps sell besides their usual goods: three of each
// kind, drawn from the items that fit the story. Each piece can be bought once. They are drawn
// again when a script announces new goods, and when some of them no longer fit the story.

namespace seirinki {

inline constexpr int kStockShops = 12, kStockPerShop = 3;

/// The items that the shops may offer at this time of the story.
std::vector<int> stock_candidates(const GameLib& app, Gear gear);

/// Draws new pieces for all shops.
void shop_random_reset(GameLib& app, Gear gear);
/// Nobody calls it yet.
inline void shop_random_wep_reset(GameLib& app) { shop_random_reset(app, Gear::weapon); }
/// Nobody calls it yet.
inline void shop_random_amr_reset(GameLib& app) { shop_random_reset(app, Gear::armour); }

/// The shop of a map; maps without a shop use the first one.
int GetMapShopLvTblIdx(MapNo map);
/// The positions (`party/gear.h`) of the pieces that a shop offers, sold ones included; empty
/// before the first draw.
std::vector<int> stock_of_shop(const GameLib& app, Gear gear, int shop);

/// Whether a shop has no pieces yet, or one that no shop would offer now.
bool is_stock_outdated(const GameLib& app, Gear gear);

/// Whether the piece at a position has been bought.
bool is_stock_sold(const GameLib& app, Gear gear, int position);
void mark_stock_sold(GameLib& app, Gear gear, int position);

// Nobody calls these yet; each says what it is for.

/// Puts the general goods that shops have only once on sale again.
void shop_random_zakka_reset(GameLib& app);

}  // namespace seirinki
