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

/// A map whose random weapon offers are saved. Its two shop ranks are never read.
struct MapShop {
    int map;
    int rank1;
    int rank2;
};

struct CoinGood {
    int price;
    int item;
};

/// If a price is negative, the item isn't sold for that currency.
struct SeedGood {
    int price1;
    int price2;
    int item;
};

struct PremiumGood {
    int price;
    int spare;
    int item;
    int count;
    int most;  ///< highest number that a player can hold
    int spare2;
    int bought;  ///< saved short that marks a single purchase, -1 = none
};

namespace GDAT {

extern const List<std::string_view> shop_name_tbl;

}  // namespace GDAT

struct NotifyData {
    const char* headMsg = "";
    const char* bodyMsg = "";
    const List<std::string_view>* array = &GDAT::shop_name_tbl;  ///< names for {0}
};

namespace GDAT {

/// By item: its price in gold; -1 = not for sale, -2 = no price is shown.
extern const List<int> item_price_tbl;
/// By shop 0-27: its goods, in ascending order of shop level.
extern const Table<ShopStock> item_shop_list;
extern const List<int> shop_buy_flg_tbl;    ///< by sold flag: saved byte
extern const List<int> item_shop_tbl;       ///< by item: story shop ranks (or shops) that sell it
extern const List<int> ittenmono_shop_tbl;  ///< by number of the shop rank: ranks on random offer
extern const List<MapShop> map_shop_lv_tbl;

extern const List<CoinGood> item_guild_shop_tbl;    ///< arena coins
extern const List<CoinGood> item_tiketto_shop_tbl;  ///< tickets
extern const List<SeedGood> item_seed_shop_tbl;
extern const List<PremiumGood> kakin_item_para;

extern const List<NotifyData> notifyDataTbl;
/// By shopkeeper and kind of counter: what the shopkeeper says when the shop opens.
extern const Table<std::string_view> shop_sel_msg_tbl;
/// By shopkeeper and situation at the counter (`ui/screens/parts/keeper.h`): what the shopkeeper
/// says.
extern const Table<std::string_view> keeper_words;

// Not used yet.
/// By item: its position in a general shop; there is no such shop.
extern const List<int> shop_zakka_idx_tbl;

}  // namespace GDAT
}  // namespace seirinki
