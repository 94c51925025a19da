#pragma once

// Rows of the engine's own shop list, which stand in `shop_item_list`, `shop_price_list` and their
// companions: how they are shown, and whether they can be picked.

namespace seirinki {
struct GameLib;

/// What the open shop does, in `shop_mode`.
enum ShopMode : int {
    MODE_ITEM_BUY,
    MODE_WEP_BUY,
    MODE_PIECE_BUY,
    MODE_ACC_BUY,
    MODE_ITEM_SEL,
    MODE_WEP_SEL,
    MODE_PIECE_SEL,
    MODE_KAKIN_BUY,
    MODE_GUILD_ITEM,
    MODE_GUILD_PIECE,
    MODE_GUILD_SEED,
    MODE_GUILD_SEED2,
};

bool IsShopSellMode(const GameLib& app);
/// Weapons and armour are bought, or sold.
bool IsShopWeaponMode(const GameLib& app);
bool IsShopWeaponSellMode(const GameLib& app);

/// Brightness of a row in percent: 100, or 25 for what `money`, beside the rest of the basket,
/// can't buy or the bag can't hold.
int GetShopItemColor(const GameLib& app, int row, int money);
/// A piece of the random stock that has been bought.
bool IsSoldOut(const GameLib& app, int row);
bool IsShopItemDesabled(const GameLib& app, int row, int money);
/// The row under the cursor of a list that stands still.
bool IsShopActiveFlag(const GameLib& app, int row);

}  // namespace seirinki
