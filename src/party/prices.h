#pragma once

#include "party/gear.h"

namespace seirinki {

/// The price of a weapon or armour. Each level adds a twelfth of the item's price for a weapon, a
/// sixth for armour. -1 when it isn't for sale.
int gear_price(int item, int level);
int GetWeaponPrice(const GameLib& app, int position);  ///< nobody calls it yet
int GetArmorPrice(const GameLib& app, int position);   ///< nobody calls it yet

/// Whether a good that a shop has only once has been bought. `mark` is its sold-out mark, -1 for
/// goods that never run out.
bool IsShopSoldOut(const GameLib& app, int mark);
void SetSoldout(GameLib& app, int mark);

}  // namespace seirinki
