#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "party/inventory_lists.h"
#include "party/items.h"

namespace seirinki {
struct GameLib;

// Shops of all kinds. Only one shop is open at a time. The work area (`Wk`) lists its goods, or the
// items that the party can sell, and a basket stores how many of each item the player has selected.
// Everything in the basket is traded at once.

/// The kind of trade. Scripts use these numbers (`SHOP=`, see `macros.txt`).
enum class Trade : int {
    buy = 1,
    sell = 2,
    exchange = 7,  ///< the party buys items with energy elements
    sell_for_elements = 8,
    premium = 9,  ///< the party buys items with star stones
    gear_exchange = 11,
    sell_accessories = 12,
    seeds = 13,
};
enum class ShopCurrency { gold, elements, stones };

/// Shows a notice. `index`: 1 = shops have new goods, 2 = the exchange in the arena has opened.
void set_notify_data(GameLib& app, int index);
/// Shows a notice that a shop has new goods. Also replaces the random weapons and armour in all
/// shops.
void set_shop_level_req(GameLib& app, int shop);
/// Shows a notice that the exchange in the arena has opened.
void set_koukan_level_req(GameLib& app);

/// Opens a shop. `shop` is its row in the table of goods. `level` is the step of the story, which
/// decides what the shop sells. The script has already stored the kind of exchange or sale in
/// `shop_kind` and `shop_variant`.
void shop_req(GameLib& app, Trade trade, int shop, int level);
void menu_shop_ret(GameLib& app);

Trade current_trade(const GameLib& app);
bool SellMode(const GameLib& app);
/// Whether the shop also sells random weapons and armour, one of each.
bool is_arms_shop(const GameLib& app);
/// Whether the party can buy tickets with energy elements at this exchange. The other exchanges
/// belong to pedlars, who take energy elements for rings.
bool sells_tickets(const GameLib& app);
ShopCurrency shop_currency(const GameLib& app);
int GetShopGold(const GameLib& app);
/// Whether this is the shop below the arena, which sells goods that no other shop has.
bool IsShopAyasiya(const GameLib& app);

/// Returns the groups of goods in this shop, in the order of its tabs.
std::vector<ItemGroup> shop_groups(const GameLib& app);
/// Returns the rows of one group. `Amount` is how many of the item the party has, `Max` is how many
/// can still be traded, and `BuyCount` is how many are in the basket.
HaveItems shop_rows(const GameLib& app, ItemGroup group);

/// How many of a row's item still fit into the basket together with the other items, and why there
/// is no room if none fit.
struct BasketRoom {
    int count = 0;
    std::string reason{};  ///< set only if `count` is 0
};
BasketRoom basket_room(const GameLib& app, const HaveItem& row);
/// Whether the party has bought the shop's whole stock of a row's item.
bool is_sold_out(const GameLib& app, const HaveItem& row);
/// Whether the party can pay for at least one of a row's item in addition to everything in the
/// basket.
bool IsItemBuy(const GameLib& app, const HaveItem& row);
void SetShopBuyNum(GameLib& app, const HaveItem& row, int count);
std::int64_t basket_price(const GameLib& app);
bool is_basket_empty(const GameLib& app);
/// The information for the question before a trade: the most expensive item in the basket, the
/// total number of items, an item needed for a request in progress, and equipment that no party
/// member can wear.
struct BasketSummary {
    std::string most_expensive_item{};
    int count = 0;
    bool is_single_item = true;  ///< the basket has only one kind of item
    std::string quest_item{}, unusable_gear{};
};
BasketSummary basket_summary(const GameLib& app);

/// Buys or sells everything in the basket and updates the rows. Returns false if the trade couldn't
/// be stored; in that case, nothing has changed.
bool trade_basket(GameLib& app);

}  // namespace seirinki
