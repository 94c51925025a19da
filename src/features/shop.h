#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "party/items.h"
#include "party/lists.h"

namespace seirinki {
struct GameLib;

// Shops of all kinds. One is open at a time: its goods, or what the party can sell, lie in the work
// area, and a basket holds how many of each the player has chosen. Everything in it changes hands
// at once.

/// How a shop trades, by the number that scripts write (`SHOP=`, see `recipes.txt`).
enum class Trade : int {
    buy = 1,
    sell = 2,
    exchange = 7,  ///< coins bring things
    sell_for_coins = 8,
    premium = 9,  ///< star stones bring things
    gear_exchange = 11,
    sell_accessories = 12,
    seeds = 13,
};
enum class Purse { gold, coins, stones };

/// Tells of new goods with a notice by its number, 1 or 2.
void set_notify_data(GameLib& app, int index);
/// Tells that a shop has new goods; all shops then draw new pieces of their own, too.
void set_shop_level_req(GameLib& app, int shop);
/// Tells that the exchange has new goods.
void set_koukan_level_req(GameLib& app);

/// Opens one: `shop` is its row in the table of goods, `level` how far its stock has come. What
/// kind of exchange or sale it is stands in the saved values that the script wrote.
void shop_req(GameLib& app, Trade trade, int shop, int level);
void menu_shop_ret(GameLib& app);

Trade trade_of(const GameLib& app);
bool SellMode(const GameLib& app);
/// It has weapons and armour of its own.
bool is_arms_shop(const GameLib& app);
/// Coins bring tickets here; elsewhere pedlars exchange them for rings.
bool is_ticket_desk(const GameLib& app);
Purse purse_of(const GameLib& app);
int GetShopGold(const GameLib& app);
/// The one below the arena, whose goods no other shop has.
bool IsShopAyasiya(const GameLib& app);

/// Groups of goods that this shop has, in the order of its tabs.
std::vector<ItemGroup> shop_groups(const GameLib& app);
/// The rows of one group. `Amount` is how many the party has, `Max` how many may still be traded,
/// and `BuyCount` what lies in the basket.
HaveItems shop_rows(const GameLib& app, ItemGroup group);

/// How many of a row fit into the basket beside the rest, and why there aren't more.
struct Room {
    int count = 0;
    std::string refusal{};  ///< only when it is none
};
Room room_for(const GameLib& app, const HaveItem& row);
/// Whether the party has bought all that there was.
bool is_sold_out(const GameLib& app, const HaveItem& row);
/// Whether there is money for one more, besides all others in the basket.
bool IsItemBuy(const GameLib& app, const HaveItem& row);
void SetShopBuyNum(GameLib& app, const HaveItem& row, int count);
std::int64_t basket_price(const GameLib& app);
bool basket_is_empty(const GameLib& app);
/// What to ask about before it changes hands: its dearest thing, how many there are in all, one that
/// a running request needs, and gear that nobody here can wear.
struct Basket {
    std::string dearest{};
    int count = 0;
    bool alike = true;  ///< all are the same thing
    std::string asked_for{}, for_nobody{};
};
Basket basket_of(const GameLib& app);

/// Everything in the basket changes hands, and the rows are made anew. False when it could not be
/// stored; then nothing has changed.
bool trade_basket(GameLib& app);

}  // namespace seirinki
