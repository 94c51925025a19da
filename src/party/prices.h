#pragma once

#include "party/gear.h"

namespace seirinki {

/// What a weapon or armour costs: with every level a weapon a twelfth more, armour a sixth. -1 when
/// it isn't for sale.
int gear_price(int item, int level);
int GetWeaponPrice(const GameLib& app, int position);  ///< nobody calls it yet
int GetArmorPrice(const GameLib& app, int position);   ///< nobody calls it yet

/// Whether a good that is there only once has been bought; mark -1 is for goods without end.
bool IsShopSoldOut(const GameLib& app, int mark);
void SetSoldout(GameLib& app, int mark);

}  // namespace seirinki
