#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "party/items.h"
#include "party/lists.h"

namespace seirinki {
struct GameLib;

// Shops of all kinds. One is open at a time: its goods, or what the party can sell, lie in the work
// area, and a basket holds how many of each the player has chosen. Everything in the basket is
// traded at once.

/// How a shop trades, by the number that scripts write (`SHOP=`, see `recipes.txt`).
enum class Trade : int {
    buy = 1,
    sell = 2,
    exchange = 7,  ///< sells things for energy elements
    sell_for_coins = 8,
    premium = 9,  ///< sells things for star stones
    gear_exchange = 11,
    sell_accessories = 12,
    seeds = 13,
};
enum class Purse { gold, coins, stones };

/// Shows the notice about new goods that has this number, 1 or 2.
void set_notify_data(GameLib& app, int index);
/// Shows a notice that a shop has new goods. All shops also get a new random choice of weapons and
/// armour.
void set_shop_level_req(GameLib& app, int shop);
/// Shows a notice that the exchange has new goods.
void set_koukan_level_req(GameLib& app);

/// Opens a shop. `shop` is its row in the table of goods, `level` tells how far the story has
/// widened its stock. The script has already saved which kind of exchange or sale it is
/// (`shop_kind`, `shop_variant`).
void shop_req(GameLib& app, Trade trade, int shop, int level);
void menu_shop_ret(GameLib& app);

Trade trade_of(const GameLib& app);
bool SellMode(const GameLib& app);
/// Whether the shop also has a random choice of weapons and armour, each piece once.
bool is_arms_shop(const GameLib& app);
/// Whether this exchange sells tickets for energy elements. The others belong to pedlars, who sell
/// rings for them.
bool is_ticket_desk(const GameLib& app);
Purse purse_of(const GameLib& app);
int GetShopGold(const GameLib& app);
/// Whether this is the shop below the arena, whose goods no other shop has.
bool IsShopAyasiya(const GameLib& app);

/// Groups of goods that this shop has, in the order of its tabs.
std::vector<ItemGroup> shop_groups(const GameLib& app);
/// The rows of one group. `Amount` is how many the party has, `Max` how many may still be traded,
/// and `BuyCount` what lies in the basket.
HaveItems shop_rows(const GameLib& app, ItemGroup group);

/// How many of a row's item the basket can hold beside its other items, and why there is no room
/// for any.
struct Room {
    int count = 0;
    std::string refusal{};  ///< only when `count` is 0
};
Room room_for(const GameLib& app, const HaveItem& row);
/// Whether the party has bought all that the shop had of a row's item.
bool is_sold_out(const GameLib& app, const HaveItem& row);
/// Whether the party can pay for at least one of a row's item, beside everything else in the
/// basket.
bool IsItemBuy(const GameLib& app, const HaveItem& row);
void SetShopBuyNum(GameLib& app, const HaveItem& row, int count);
std::int64_t basket_price(const GameLib& app);
bool basket_is_empty(const GameLib& app);
/// What the question before a trade mentions: the dearest thing in the basket, how many things
/// there are in all, one that a running request needs, and gear that nobody in the party can wear.
struct Basket {
    std::string dearest{};
    int count = 0;
    bool alike = true;  ///< all are the same thing
    std::string asked_for{}, for_nobody{};
};
Basket basket_of(const GameLib& app);

/// Buys or sells everything in the basket and makes the rows anew. False when that could not be
/// stored; then nothing has changed.
bool trade_basket(GameLib& app);

}  // namespace seirinki
