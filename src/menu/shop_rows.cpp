/*
 * Decides how the rows of the shop list look and whether they can be picked, from the shop's mode,
 * the player's money and the basket. The brightness is the central result: the check for disabled
 * rows builds on it and adds stock that is sold out.
 */
#include "menu/shop_rows.h"

#include "party/items.h"
#include "party/shop_stock.h"
#include "state/game_lib.h"

namespace seirinki {
namespace {

// One row, gathered from four parallel lists that share the same index.
struct ShopRow {
    int item, price, chosen, position;
};
ShopRow row_at(const GameLib& app, int row) {
    const auto i = static_cast<std::size_t>(row);
    return {app.shop_item_list[i], app.shop_price_list[i], app.shop_buy_num_list[i],
            app.have_item_list[i]};
}

/// How many more find room beside what is in the basket.
int room_for(const GameLib& app, int item) {
    // Weapons and armour each have a basket total that takes up room. For other items nothing is
    // subtracted.
    const int chosen = IsWeapon(item)  ? app.shop_buy_all_wepon
                       : IsArmor(item) ? app.shop_buy_all_armor
                                       : 0;
    return ItemGetEmpty(app, item) - chosen;
}

}  // namespace

bool IsShopSellMode(const GameLib& app) {
    // Relies on the selling modes standing next to each other in `ShopMode`, so a new mode must
    // not be put between them.
    return app.shop_mode >= MODE_ITEM_SEL && app.shop_mode <= MODE_PIECE_SEL;
}

bool IsShopWeaponMode(const GameLib& app) {
    return app.shop_mode == MODE_WEP_BUY || IsShopWeaponSellMode(app);
}
bool IsShopWeaponSellMode(const GameLib& app) {
    constexpr int kGearTabs = 2;
    return app.shop_mode == MODE_WEP_SEL && app.selTab < kGearTabs;
}

int GetShopItemColor(const GameLib& app, int row, int money) {
    constexpr int kNormal = 100, kGrey = 25;
    const ShopRow good = row_at(app, row);
    // A row that is already in the basket stays bright, even if no further piece could be paid for
    // or carried.
    if (good.chosen != 0) return kNormal;
    if (good.price < 0) return kGrey;
    if (IsShopSellMode(app)) return kNormal;
    // The basket is paid first: with 1000 gold and 700 in the basket, a price of 300 is still
    // affordable, but 301 isn't.
    const bool affordable = money - app.shop_all_price >= good.price;
    return affordable && room_for(app, good.item) > 0 ? kNormal : kGrey;
}

bool IsSoldOut(const GameLib& app, int row) {
    const ShopRow good = row_at(app, row);
    if (app.shop_mode != MODE_WEP_BUY || !(IsWeapon(good.item) || IsArmor(good.item))) return false;
    return is_stock_sold(app, gear_of(good.item), good.position);
}

bool IsShopItemDesabled(const GameLib& app, int row, int money) {
    // The 100 has to stay equal to `kNormal` in `GetShopItemColor`.
    return GetShopItemColor(app, row, money) != 100 || IsSoldOut(app, row);
}

bool IsShopActiveFlag(const GameLib& app, int row) {
    return app.menu_pos_add_x == 0 && app.selOdr == 0 && app.menu_csr == row;
}

}  // namespace seirinki
