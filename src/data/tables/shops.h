#pragma once

#include "data/table.h"

namespace seirinki {

/// An item on sale, optionally with additional levels, and optionally available only once.
struct ShopGood {
    int item;
    int extra_level = 0;
    int extra_price = 0;
    int sold_flag = -1;  ///< entry of `shop_buy_flg_tbl`, -1 = unlimited
};

/// The goods that a shop sells from this shop level on.
struct ShopStock {
    int level;
    Cells<ShopGood> goods;
};

/// A map whose shop also offers random weapons and armour. Its two shop ranks are never read.
struct MapShop {
    int map;
    int rank1;
    int rank2;
};

/// An item with its price in energy elements.
struct ElementGood {
    int price;
    int item;
};

/// An item with prices in energy elements and in gold. If a price is negative, the item isn't sold
/// for that currency.
struct SeedGood {
    int element_price;
    int gold_price;
    int item;
};

struct PremiumGood {
    int price;
    int spare;
    int item;
    int count;
    int max_count;  ///< highest number that a player can hold
    int spare2;
    int bought_variable;  ///< saved short that is set when a one-time good is bought, -1 = none
};

namespace GDAT {

extern const List<std::string_view> shop_name_tbl;

}  // namespace GDAT

struct NotifyData {
    const char* headMsg = "";
    const char* bodyMsg = "";
    /// The names that can replace {0} in the two texts above.
    const List<std::string_view>* array = &GDAT::shop_name_tbl;
};

namespace GDAT {

/// By item: its price in gold; -1 = not for sale, -2 = no price is shown.
extern const List<int> item_price_tbl;
/// By shop 0-27: its goods, in ascending order of shop level.
extern const Table<ShopStock> item_shop_list;
extern const List<int> shop_buy_flg_tbl;  ///< by number of a sold-out flag: its saved byte
/// By item: the stages of the story at which shops sell it, as bits (`StoryShopRankGet`).
extern const List<int> item_shop_tbl;
/// By stage of the story (`StoryShopRankIdxGet`): bits of `item_shop_tbl`. Shops pick their random
/// weapons and armour from the items with one of these bits and from those of the current stage.
extern const List<int> ittenmono_shop_tbl;
extern const List<MapShop> map_shop_lv_tbl;

extern const List<ElementGood> item_guild_shop_tbl;    ///< goods of the guild's exchange
extern const List<ElementGood> item_tiketto_shop_tbl;  ///< tickets, sold at other exchanges
extern const List<SeedGood> item_seed_shop_tbl;
extern const List<PremiumGood> kakin_item_para;

extern const List<NotifyData> notifyDataTbl;
/// By shopkeeper and kind of counter: what the shopkeeper says when the shop opens.
extern const Table<std::string_view> shop_sel_msg_tbl;
/// By shopkeeper and situation at the counter (`ui/screens/parts/shopkeeper.h`): what the
/// shopkeeper says.
extern const Table<std::string_view> keeper_words;

// Not used yet: the table below.
/// By item: its position in a general shop; there is no such shop.
extern const List<int> shop_zakka_idx_tbl;

}  // namespace GDAT
}  // namespace seirinki
