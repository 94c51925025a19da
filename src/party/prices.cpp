#include "party/prices.h"

#include "data/tables/shops.h"
#include "party/items.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

int price_at(const GameLib& app, Gear gear, int position) {
    return gear_price(piece_at(app, gear, position).item, gear_level(app, gear, position));
}

}  // namespace

int gear_price(int item, int level) {
    const int base = GetItemPrice(item);
    return base < 0 ? base : base + base * level / (IsArmor(item) ? 6 : 12);
}

int GetWeaponPrice(const GameLib& app, int position) {
    return price_at(app, Gear::weapon, position);
}
int GetArmorPrice(const GameLib& app, int position) {
    return price_at(app, Gear::armour, position);
}

bool IsShopSoldOut(const GameLib& app, int mark) {
    return mark >= 0 && get(app, place::save_byte(GDAT::shop_buy_flg_tbl[mark])) != 0;
}

void SetSoldout(GameLib& app, int mark) {
    if (mark >= 0) set(app, place::save_byte(GDAT::shop_buy_flg_tbl[mark]), 1);
}

}  // namespace seirinki
