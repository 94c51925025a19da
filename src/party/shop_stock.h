#pragma once

#include <vector>

#include "common/number_types.h"
#include "party/gear.h"

// Random weapons and armour that the shops of twelve maps sell in addition to their usual goods.
// Each shop has three weapons and three pieces of armour, picked from the items available at this
// point in the story. Each piece can be bought once. The stock is replaced when a script announces
// new goods, or when it contains items that are no longer available.

namespace seirinki {

inline constexpr int kStockShops = 12, kStockPerShop = 3;

/// Returns the items that the shops can offer at this point in the story.
std::vector<int> stock_candidates(const GameLib& app, GearKind gear);

/// Replaces the stock of all shops with new random pieces.
void shop_random_reset(GameLib& app, GearKind gear);
/// Not called yet.
inline void shop_random_wep_reset(GameLib& app) { shop_random_reset(app, GearKind::weapon); }
/// Not called yet.
inline void shop_random_amr_reset(GameLib& app) { shop_random_reset(app, GearKind::armour); }

/// Returns the number of a map's shop, or 0 if the map has none.
int GetMapShopLvTblIdx(MapId map);
/// Returns the positions (`party/gear.h`) of a shop's pieces, including those already sold. Empty
/// if the stock has never been filled.
std::vector<int> shop_stock_positions(const GameLib& app, GearKind gear, int shop);

/// Whether any shop has an unfilled place, or a piece that is no longer available.
bool is_stock_outdated(const GameLib& app, GearKind gear);

/// Whether the player has bought the piece at a position.
bool is_stock_sold(const GameLib& app, GearKind gear, int position);
void mark_stock_sold(GameLib& app, GearKind gear, int position);

// Not called yet: the function below.

/// Makes the general goods that can be bought only once available again.
void shop_random_zakka_reset(GameLib& app);

}  // namespace seirinki
