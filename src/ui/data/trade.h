#pragma once

#include <cstdint>
#include <span>
#include <string_view>

#include "party/lists.h"

/// Buying and selling in the screens of shops. Who calls has seen to money and room, and moves the
/// money with `Bridge::MoneyAdd`.
namespace seirinki::XdGUI::Bridge {

/// Takes what the player chose of a good: `BuyCount` pieces.
void ShopItemBuy(GameLib& app, const HaveItem& good);
/// Gives away what the player chose of the rows of a list. Pieces of gear go together, because the
/// places of the others change.
void ShopItemSell(GameLib& app, std::span<const HaveItem> rows);

/// After a sale: lists anew what can be sold, gear for `mode` 0 and 1, else items.
void ShopItemSellEnd(GameLib& app, int mode);
/// Leaves a shop. Its keeper says goodbye in an event, except at the counter for premium points and
/// in the message game.
void ShopKainEnd(GameLib& app);

/// What is left of `total_gold` after the chosen count of a row; not below 0.
std::int64_t GetAllPrice(const HaveItem& row, std::int64_t total_gold);
int GetAllBuyCount(std::span<const HaveItem> rows);

/// Name of the general store that is open.
std::string_view GetZakkayaName(const GameLib& app);

}  // namespace seirinki::XdGUI::Bridge
