#pragma once

#include "party/gear.h"

namespace seirinki {

/// Returns the price of a weapon or armour, or a negative number if it isn't for sale. Each level
/// adds 1/12 of the item's price for a weapon, 1/6 for armour.
int gear_price(int item, int level);
int GetWeaponPrice(const GameLib& app, int position);  ///< not called yet
int GetArmorPrice(const GameLib& app, int position);   ///< not called yet

/// Whether the player has bought an item that the shop sells only once. `sold_flag` is the number
/// of its sold-out flag, or -1 for items that never sell out.
bool IsShopSoldOut(const GameLib& app, int sold_flag);
void SetSoldout(GameLib& app, int sold_flag);

}  // namespace seirinki
