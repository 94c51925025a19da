/*
 * Scales gear prices by level and keeps the sold-out flags of one-time shop items in the save. The
 * functions that take a position look up that piece's item and level, then pass both to
 * `gear_price`.
 */
#include "party/prices.h"

#include "data/tables/shops.h"
#include "party/items.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

int gear_price_at(const GameLib& app, GearKind gear, int position) {
    return gear_price(gear_piece_at(app, gear, position).item, gear_level(app, gear, position));
}

}  // namespace

int gear_price(int item, int level) {
    const int base = GetItemPrice(item);
    const int levels_to_double = IsArmor(item) ? 6 : 12;
    // A negative base is returned unscaled, so it still means "not for sale". Multiplying before
    // dividing loses less to rounding: a weapon with base 50 at level 6 costs 50 + 300 / 12 = 75,
    // not 74.
    return base < 0 ? base : base + base * level / levels_to_double;
}

int GetWeaponPrice(const GameLib& app, int position) {
    return gear_price_at(app, GearKind::weapon, position);
}
int GetArmorPrice(const GameLib& app, int position) {
    return gear_price_at(app, GearKind::armour, position);
}

bool IsShopSoldOut(const GameLib& app, int sold_flag) {
    // The sign test must come first, because -1 is no index into the table.
    return sold_flag >= 0 && get(app, saved::save_byte(GDAT::shop_buy_flg_tbl[sold_flag])) != 0;
}

void SetSoldout(GameLib& app, int sold_flag) {
    if (sold_flag >= 0) set(app, saved::save_byte(GDAT::shop_buy_flg_tbl[sold_flag]), 1);
}

}  // namespace seirinki
