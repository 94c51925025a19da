/*
 * Runs the shops from opening to trade, for purchases, exchanges and sales alike. shop_req saves
 * the trade, shop and level, and show_goods then lays out the rows from goods_for and empties the
 * basket. Later calls read this shared state again, so SellMode and purse_of decide how the list
 * is priced and paid for. SetShopBuyNum fills the basket within the limit from room_for.
 * trade_basket moves money and items and lays out the rows again. Basket counts belong to rows by
 * ListIndex, so list and basket have to be renewed together.
 */
#include "features/shop.h"

#include <algorithm>
#include <array>
#include <optional>

#include "common/deeds.h"
#include "common/notify.h"
#include "data/tables/shops.h"
#include "features/purchase.h"
#include "features/sub_quests.h"
#include "features/synthesis.h"
#include "party/counters.h"
#include "party/formations.h"
#include "party/gear.h"
#include "party/gear_names.h"
#include "party/names.h"
#include "party/outfits.h"
#include "party/party.h"
#include "party/prices.h"
#include "party/roster.h"
#include "party/shop_stock.h"
#include "party/story.h"
#include "party/worn.h"
#include "platform/purse.h"
#include "say/shops.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

/// The kinds of exchanges and sales, as scripts store them in `shop_kind` and `shop_variant`.
enum Kind : int { kArms = 1, kForCoins = 2, kTickets = 3 };
// The meaning of 1 depends on the trade: a plain sale takes weapons and armour, and the seed shop
// asks for gold.
enum Variant : int { kGearOrGold = 1 };

// `kNoItem` marks premium rows without an item; premium_goods lists them as item 0.
constexpr int kTreasuryKey = 375, kNoItem = 9999;

bool is_piece(int item) { return IsWeapon(item) || IsArmor(item); }
bool is_piece(ItemGroup group) { return group == ItemGroup::weapon || group == ItemGroup::armour; }

bool has_wearer(const GameLib& app, int item) {
    for (int i = 0; i < player_num_get(app); ++i)
        if (CanSoubiChara(GetCharaID(app, i), item)) return true;
    return false;
}

// Picks the last stock in table order whose level isn't above `level`. With stocks for levels 0, 3
// and 5, level 4 gives the second one. The search starts at row 0, so a level below them all still
// gets the first stock.
HaveItems stock_of(int shop, int level) {
    const auto stocks = GDAT::item_shop_list[shop];
    int newest = 0;
    for (int i = 0; i < stocks.size(); ++i)
        if (stocks[i].level <= level) newest = i;
    HaveItems goods;
    for (const ShopGood& good : stocks[newest].goods) {
        // The base price decides whether a good is listed. The extra price can't bring back one
        // whose base price is 0.
        const int price = GetItemPrice(good.item);
        if (price <= 0) continue;
        goods.push_back({.ItemId = good.item,
                         .Price = price + good.extra_price,
                         .Level = good.extra_level,
                         .ShopHensu = good.sold_flag});
    }
    return goods;
}

/// Adds the random weapons and armour that a weapon shop sells. There is only one of each piece.
void add_own_pieces(GameLib& app, HaveItems& goods) {
    // The random pieces depend on the saved map, not on `shopID`, which chooses the fixed stock.
    const int shop = GetMapShopLvTblIdx(get(app, place::map));
    for (const Gear gear : {Gear::weapon, Gear::armour}) {
        // An outdated stock has to be drawn again before its positions are read, because the rows
        // below keep those positions.
        if (is_stock_outdated(app, gear)) shop_random_reset(app, gear);
        for (const int position : stock_of_shop(app, gear, shop)) {
            const int item = piece_at(app, gear, position).item;
            const int level = gear_level(app, gear, position);
            // `ShopHensu` holds the position of the piece here, not a flag number. is_drawn tells
            // the two apart later.
            goods.push_back({.ItemId = item,
                             .Price = gear_price(item, level),
                             .Level = level,
                             .ShopHensu = position});
        }
    }
}

/// Returns how many rows of the exchange's table are for sale. The story unlocks more of them.
int exchange_rows(const GameLib& app) {
    // The gates are asked from the highest number of rows down, so the first one passed decides.
    if (has_passed(app, Gate::exchange_of_empire)) return 37;
    if (has_passed(app, Gate::exchange_of_tower)) return 25;
    return has_passed(app, Gate::exchange_of_centria) ? 13 : 6;
}

// Builds the list for coins or tickets, with either gear or everything else. Rows past the
// unlocked ones are left out until `exchange_complete` is 1, and then they come first, each for
// sale once. The ticket table counts as fully unlocked, so it has no such rows.
HaveItems exchange_goods(const GameLib& app, bool gear) {
    constexpr int kFirstRing = 257, kSecondRing = 263, kLater = 268, kEarly = 6, kSoon = 13;
    constexpr int kOnceMarks = 4447;
    const bool coins = get(app, place::shop_kind) == kForCoins;
    const auto& table = coins ? GDAT::item_guild_shop_tbl : GDAT::item_tiketto_shop_tbl;
    const int rows = coins ? exchange_rows(app) : table.size();
    HaveItems goods, once;
    for (int i = 0; i < table.size(); ++i) {
        const auto [price, item] = table[i];
        if (is_piece(item) != gear) continue;
        HaveItem good{.ItemId = item, .Price = price};
        if (i >= rows) {
            // The number of the sold flag follows from the item: item 300 gets 4747. As it isn't
            // negative, most_of limits the row to one.
            good.ShopHensu = item + kOnceMarks;
            if (get(app, place::exchange_complete) == 1) once.push_back(good);
            continue;
        }
        // For coins, items 257 to 262 are on sale only while 6 rows are open, and 263 to 268 only
        // while 13 are. Item 260 is therefore gone once the second gate is passed. Items above 268
        // stay at each stage.
        const bool early = rows == kEarly && item >= kFirstRing && item < kSecondRing;
        const bool soon = rows == kSoon && item >= kSecondRing;
        if (!coins || item > kLater || early || soon) goods.push_back(good);
    }
    // Sorting comes before the insertion, so the goods sold once stay on top in table order.
    std::ranges::sort(goods, {}, &HaveItem::ItemId);
    goods.insert(goods.begin(), once.begin(), once.end());
    return goods;
}

// A negative price means that the seed isn't sold for this currency. A price of 0 keeps it in the
// list.
HaveItems seeds(const GameLib& app) {
    const bool gold = get(app, place::shop_variant) == kGearOrGold;
    HaveItems goods;
    for (const SeedGood& seed : GDAT::item_seed_shop_tbl) {
        const int price = gold ? seed.price2 : seed.price1;
        if (price >= 0) goods.push_back({.ItemId = seed.item, .Price = price});
    }
    return goods;
}

/// Whether an item isn't for sale in the star stone shop yet, because the player hasn't seen the
/// ending. A single アレキサンドライト could be sold for enough money to equip a whole party.
bool is_too_dear(const GameLib& app, int item) {
    constexpr int kAlexandrite = 61;
    return item == kAlexandrite && !has_passed(app, Gate::ending);
}

// `bought` becomes the sold flag. If it isn't negative, the row can be bought once.
HaveItems premium_goods(const GameLib& app) {
    HaveItems goods;
    for (const PremiumGood& good : GDAT::kakin_item_para) {
        if (is_too_dear(app, good.item)) continue;
        const int item = good.item == kNoItem ? 0 : good.item;
        goods.push_back({.ItemId = item, .Price = good.price, .ShopHensu = good.bought});
    }
    return goods;
}

/// Returns the price of an item in an exchange, or 0 if it has none. The exchange buys items for
/// half of that price.
int coins_for(const GameLib& app, int item) {
    const bool coins = get(app, place::shop_kind) == kForCoins;
    const auto& table = coins ? GDAT::item_guild_shop_tbl : GDAT::item_tiketto_shop_tbl;
    // Searches the whole table, including rows that the story hasn't unlocked, so the party can
    // sell such items before the exchange offers them.
    const auto good = std::ranges::find(table, item, &CoinGood::item);
    return good == table.end() ? 0 : good->price;
}

/// Returns why the party can't sell a piece of equipment: a character wears it, or it is a
/// favourite. Empty if the party can sell it.
std::string why_kept(const GameLib& app, int item, int position) {
    const Gear gear = gear_of(item);
    // A negative number means that nobody wears the piece. A worn favourite gives the wearer as
    // its reason, because that is checked first.
    const int wearer = piece_at(app, gear, position).character;
    if (wearer >= 0) return say::worn_by(get_chr_name(app, wearer));
    return is_favourite(app, gear, position) ? say::is_favourite : "";
}

/// Returns the positions of all pieces in the bag and of those that party members wear. Leaves out
/// characters who aren't in the party, because the player may not know them yet.
std::vector<int> places_of(const GameLib& app, Gear gear) {
    // The bag comes first, then worn pieces in the order of the characters. holdings lists gear in
    // this order too.
    std::vector<int> places = sorted_bag(app, gear);
    for (int c = 0; c < kCharacters; ++c) {
        const int worn = worn_position(app, gear, c);
        if (worn >= 0 && IsChrInParty(app, c)) places.push_back(worn);
    }
    return places;
}

// Counts pieces of the same item whatever their level, worn ones included.
int pieces_held(const GameLib& app, int item) {
    const Gear gear = gear_of(item);
    return static_cast<int>(std::ranges::count(places_of(app, gear), item, [&](int position) {
        return piece_at(app, gear, position).item;
    }));
}

/// Returns how many of an item the party has. Treasury keys that have opened a door don't count.
int things_held(const GameLib& app, int item) {
    return get_have_item_num(app, item, item == kTreasuryKey);
}

/// Returns the party's items that the shop buys. Items that the party has to keep are listed with
/// an amount of 0.
HaveItems holdings(const GameLib& app, auto fits, auto worth) {
    // `fits` chooses the items and `worth` gives their full price, which price_of halves later.
    // Items worth nothing aren't listed at all, unlike those with an amount of 0, for which
    // room_for_sale gives a reason.
    HaveItems goods;
    for (int item = 0; item < item_count(); ++item) {
        if (is_piece(item) || !fits(item)) continue;
        // With 5 held and 2 kept for outfits, 3 can be sold. The row appears even if the outfits
        // need them all.
        const int count = get_have_item_num(app, item, true), price = worth(item);
        if (count > 0 && price > 0)
            goods.push_back({.ItemId = item,
                             .Amount = std::max(0, count - kept_for_outfits(app, item)),
                             .Price = price});
    }
    for (const Gear gear : {Gear::weapon, Gear::armour}) {
        for (const int position : places_of(app, gear)) {
            const Piece piece = piece_at(app, gear, position);
            const int price = worth(piece.item);
            if (!fits(piece.item) || price <= 0) continue;
            // Each piece has its own row, so the amount is 1, or 0 if why_kept gives a reason.
            // `SoubiIndex` lets hand_over find this very piece.
            goods.push_back({.ItemId = piece.item,
                             .Amount = why_kept(app, piece.item, position).empty(),
                             .Price = price,
                             .Level = gear_level(app, gear, position),
                             .SoubiIndex = position});
        }
    }
    return goods;
}

// Makes the list for the current trade from saved variables, so shop_req has to save the trade
// first. Prices are full prices here, also for sales.
HaveItems goods_for(GameLib& app) {
    const auto accessory = [](int item) { return GetItemGrp(item) == ItemGroup::accessory; };
    const auto coins = [&](int item) { return coins_for(app, item); };
    switch (trade_of(app)) {
        case Trade::sell: {
            const bool gear = get(app, place::shop_variant) == kGearOrGold;
            return holdings(
                app, [&](int item) { return is_piece(item) == gear; }, GetItemPrice);
        }
        case Trade::sell_accessories:
            return holdings(app, accessory, GetItemPrice);
        case Trade::sell_for_coins:
            return holdings(
                app, [](int item) { return !is_piece(item); }, coins);
        case Trade::exchange:
            return exchange_goods(app, false);
        case Trade::gear_exchange:
            return exchange_goods(app, true);
        case Trade::seeds:
            return seeds(app);
        case Trade::premium:
            return premium_goods(app);
        // Trades without a case of their own, `Trade::buy` among them, show the fixed stock of the
        // shop.
        default: {
            HaveItems goods = stock_of(app.shopID, app.shopLV);
            if (get(app, place::shop_kind) == kArms) add_own_pieces(app, goods);
            return goods;
        }
    }
}

std::vector<int>& basket(GameLib& app) { return app.saveShopBuyCountList; }
// `row` has to be a `ListIndex` of the current list. The index isn't checked, and after
// menu_shop_ret the basket has no rows.
int in_basket(const GameLib& app, int row) { return app.saveShopBuyCountList[row]; }

/// Returns the price of an item. Shops buy items for half of the price at which they sell them.
int price_of(const GameLib& app, const HaveItem& good) {
    // The division rounds down: an item that costs 15 brings 7, and one that costs 1 brings
    // nothing.
    return SellMode(app) ? good.Price / 2 : good.Price;
}

/// Whether a piece is one of the shop's random weapons and armour. For these, `ShopHensu` is the
/// position of the piece, which is at least `kBagPlaces`. For other weapons and armour, `ShopHensu`
/// is the number of their sold-out flag, which is lower.
bool is_drawn(const HaveItem& good) {
    return is_piece(good.ItemId) && good.ShopHensu >= kBagPlaces;
}
// A negative `ShopHensu` means an unlimited supply. Otherwise the record is kept in one of three
// places: with the random stock, in the sold-out flags for other gear, or in a 16-bit save
// variable for the remaining items.
bool is_sold(const GameLib& app, const HaveItem& good) {
    if (good.ShopHensu < 0) return false;
    if (is_drawn(good)) return is_stock_sold(app, gear_of(good.ItemId), good.ShopHensu);
    return is_piece(good.ItemId) ? IsShopSoldOut(app, good.ShopHensu)
                                 : get(app, place::save16(good.ShopHensu)) != 0;
}
// Has to choose the record in the same way as is_sold. If the two differed, a good that is sold
// once would stay on sale.
void mark_sold(GameLib& app, const HaveItem& good) {
    if (good.ShopHensu < 0) return;
    if (is_drawn(good)) return mark_stock_sold(app, gear_of(good.ItemId), good.ShopHensu);
    is_piece(good.ItemId) ? SetSoldout(app, good.ShopHensu)
                          : set(app, place::save16(good.ShopHensu), 1);
}

// Leaves out money and the rest of the basket, which room_for adds. In a sale, the limit is the
// amount that holdings allowed. In a purchase it is the room in the bag, but 1 at most for goods
// with a sold flag: with room for 40, such a good still gives 1.
int most_of(const GameLib& app, const HaveItem& good) {
    if (SellMode(app)) return good.Amount;
    if (is_sold(app, good)) return 0;
    const int room = std::max(0, ItemGetEmpty(app, good.ItemId));
    return good.ShopHensu >= 0 ? std::min(room, 1) : room;
}

// A negative amount takes money away. trade_basket pays with one and earns with a positive one,
// and purse_of picks the account, so the trade must not change before this call.
void pay(GameLib& app, int amount) {
    switch (purse_of(app)) {
        case Purse::gold:
            return hen_gold_add(app, amount);
        case Purse::coins:
            return add_elements(app, amount);
        case Purse::stones:
            return void(kakin_dat_add(app, amount, false));
    }
}

// Puts one row of the basket into the bag, with all that follows from it: learned formations, the
// sold flag and deeds. Expects a count of at least 1, because the sold flag is set whatever the
// count is.
void take_home(GameLib& app, const HaveItem& good, int count) {
    constexpr int kFirstScroll = 373, kScrolls = 2, kFirstTaught = 19;
    if (is_piece(good.ItemId)) {
        // Each piece is added by itself with the level shown in the shop.
        for (int i = 0; i < count; ++i)
            add_new_gear(app, gear_of(good.ItemId), good.ItemId, std::array{good.Level});
    } else {
        AddItem(app, good.ItemId, count);
        // Bought keys are also counted apart from the bag, and the count grows with each purchase.
        if (good.ItemId == kTreasuryKey) add(app, place::treasury_keys_bought, count);
        // Item 373 gives 0 and teaches formation 19, and item 374 gives 1 and teaches 20. Other
        // items fall outside the range.
        const int scroll = good.ItemId - kFirstScroll;  // scrolls teach a formation
        if (scroll >= 0 && scroll < kScrolls) SetJinkeiMaster(app, kFirstTaught + scroll);
    }
    mark_sold(app, good);
    constexpr int kFirstRing = kFirstAccessory, kRings = 34;
    const bool ring = good.ItemId >= kFirstRing && good.ItemId < kFirstRing + kRings;
    // A deed is reported once per row, not per item: 5 of one thing count as one purchase.
    if (trade_of(app) == Trade::buy) did(app, Deed::bought);
    if (trade_of(app) == Trade::exchange && ring) did(app, Deed::exchanged_ring);
}

/// Removes the sold items from the bag. All weapons and armour are removed together, because
/// removing one piece changes the positions of the others.
void hand_over(GameLib& app, const HaveItems& goods) {
    // Index 0 collects weapons and index 1 armour, as IsArmor gives false or true.
    std::array<std::vector<int>, 2> pieces;
    for (const HaveItem& good : goods) {
        const int count = in_basket(app, good.ListIndex);
        if (count < 1) continue;
        if (is_piece(good.ItemId))
            pieces[IsArmor(good.ItemId)].push_back(good.SoubiIndex);
        else
            AddItem(app, good.ItemId, -count);
    }
    discard_gear(app, Gear::weapon, pieces[0]);
    discard_gear(app, Gear::armour, pieces[1]);
}

/// Returns the money that is left for this row after paying for the rest of the basket.
std::int64_t money_beside(const GameLib& app, const HaveItem& row) {
    // The row's own cost is added back, because its count is about to be replaced. With 1000 gold
    // and a basket of 700, 200 of it for this row, 500 is left. `row.Price` has to be the price
    // from shop_rows, which is already halved in a sale.
    const std::int64_t own = std::int64_t{row.Price} * in_basket(app, row.ListIndex);
    return std::max<std::int64_t>(0, GetShopGold(app) - (basket_price(app) - own));
}

// A sale is limited by what the party may give away and by how much the purse can hold. The first
// is checked first, so its refusal wins.
Room room_for_sale(const GameLib& app, const HaveItem& row) {
    if (row.Max < 1 && is_piece(row.ItemId))
        return {0, (IsWeapon(row.ItemId) ? say::weapon_stays : say::armour_stays)(
                       why_kept(app, row.ItemId, row.SoubiIndex))};
    if (row.Max < 1) return {0, say::is_in_an_outfit};
    const bool coins = purse_of(app) == Purse::coins;
    const std::int64_t own = std::int64_t{row.Price} * in_basket(app, row.ListIndex);
    // This is what the purse would hold after selling the rest of the basket. If the limit were
    // 1000, with 900 in the purse, 40 from other rows and a price of 25, there would be room for
    // 60, so 2 could be sold.
    const std::int64_t after = GetShopGold(app) + basket_price(app) - own;
    const std::int64_t room = (coins ? kMostElements : kMostGold) - after;
    // A price of 0 fills no purse and must not be a divisor, so only `Max` counts then. The clamp
    // turns a negative room into 0.
    const auto count = row.Price > 0 ? std::clamp<std::int64_t>(room / row.Price, 0, row.Max)
                                     : std::int64_t{row.Max};
    if (count > 0) return {static_cast<int>(count)};
    return {0, coins ? say::too_many_elements_to_sell : say::too_much_gold_to_sell};
}

void tell_news(GameLib& app, int entry, std::string_view shop = {}) {
    const NotifyData news = GDAT::notifyDataTbl[entry];
    story_notify_req(app, news.headMsg, Format(news.bodyMsg, {shop}));
}

// The basket gets one zero per row, so its size is read after lay_out. Earlier choices are lost.
void show_goods(GameLib& app) {
    lay_out(app, goods_for(app));
    basket(app).assign(static_cast<std::size_t>(app.sys->wk.get_item_list_cnt), 0);
}

}  // namespace

// Numbers outside the table are ignored. The notice names no particular shop and says "お店"
// instead.
void set_notify_data(GameLib& app, int index) {
    if (index > 0 && index <= GDAT::notifyDataTbl.size()) tell_news(app, index - 1, "お店");
}

// The new draw covers both kinds of gear, whichever shop is named. `shop` has to be a row of the
// table of names.
void set_shop_level_req(GameLib& app, int shop) {
    tell_news(app, 0, GDAT::shop_name_tbl[shop]);
    shop_random_reset(app, Gear::weapon);
    shop_random_reset(app, Gear::armour);
}

void set_koukan_level_req(GameLib& app) { tell_news(app, 1); }

// The trade is saved before show_goods, because goods_for and SellMode read it back.
void shop_req(GameLib& app, Trade trade, int shop, int level) {
    set(app, place::shop_request, static_cast<int>(trade));
    // A shop number outside the table becomes the first or last row. The level needs no such
    // limit, as stock_of copes with any.
    app.shopID = std::clamp(shop, 0, GDAT::item_shop_list.size() - 1);
    app.shopLV = level;
    show_goods(app);
}

void menu_shop_ret(GameLib& app) {
    // Without rows in the basket, nothing may ask for a count until shop_req fills it again.
    basket(app).clear();
    set(app, place::shop_request, 0);
}

Trade trade_of(const GameLib& app) { return static_cast<Trade>(get(app, place::shop_request)); }

bool SellMode(const GameLib& app) {
    const Trade trade = trade_of(app);
    return trade == Trade::sell || trade == Trade::sell_for_coins ||
           trade == Trade::sell_accessories;
}

bool is_arms_shop(const GameLib& app) { return get(app, place::shop_kind) == kArms; }
bool is_ticket_desk(const GameLib& app) { return get(app, place::shop_kind) == kTickets; }

// The seed shop is the one trade whose purse depends on the variant. It has to match the price
// that seeds picks, or gold prices would be paid in elements.
Purse purse_of(const GameLib& app) {
    switch (trade_of(app)) {
        case Trade::exchange:
        case Trade::gear_exchange:
        case Trade::sell_for_coins:
            return Purse::coins;
        case Trade::seeds:
            return get(app, place::shop_variant) == kGearOrGold ? Purse::gold : Purse::coins;
        case Trade::premium:
            return Purse::stones;
        default:
            return Purse::gold;
    }
}

int GetShopGold(const GameLib& app) {
    const Purse purse = purse_of(app);
    if (purse == Purse::stones) return kakin_dat_get(app);
    return get(app, purse == Purse::coins ? place::guild_points : place::gold);
}

// The level 99 marks this shop, and only while the party is buying.
bool IsShopAyasiya(const GameLib& app) {
    constexpr int kOddLevel = 99;
    return trade_of(app) == Trade::buy && app.shopLV == kOddLevel;
}

std::vector<ItemGroup> shop_groups(const GameLib& app) {
    using enum ItemGroup;
    std::vector<ItemGroup> groups;
    // This fixed list sets the order of the tabs. Groups without goods get none, and a group that
    // isn't named here can't be shown.
    for (const ItemGroup group : {supply, enhancer, weapon, armour, accessory, key_item})
        if (!goods_of(app, group).empty()) groups.push_back(group);
    return groups;
}

// Returns copies for display, with prices as the player pays or gets them. Changing a row doesn't
// change the stored list.
HaveItems shop_rows(const GameLib& app, ItemGroup group) {
    HaveItems rows;
    for (const HaveItem& good : goods_of(app, group)) {
        const int held =
            is_piece(group) ? pieces_held(app, good.ItemId) : things_held(app, good.ItemId);
        rows.push_back(good);
        HaveItem& row = rows.back();
        row.Amount = held;
        row.Price = price_of(app, good);
        // This has to ask about `good`, not `row`. In a sale the limit is the stored amount, and
        // the row's has just been replaced by what the party holds.
        row.Max = most_of(app, good);
        row.BuyCount = in_basket(app, good.ListIndex);
    }
    return rows;
}

// Counts in 64 bits, because price times count, summed over the rows, may exceed an int before it
// is compared with the purse.
std::int64_t basket_price(const GameLib& app) {
    std::int64_t sum = 0;
    for (const HaveItem& good : all_goods(app))
        sum += std::int64_t{price_of(app, good)} * in_basket(app, good.ListIndex);
    return sum;
}

bool basket_is_empty(const GameLib& app) {
    return std::ranges::all_of(app.saveShopBuyCountList, [](int count) { return count == 0; });
}

Basket basket_of(const GameLib& app) {
    Basket all;
    // Starts below 0, so that even a free item becomes the dearest when it is the first one.
    int price = -1;
    for (const HaveItem& good : all_goods(app)) {
        const int count = in_basket(app, good.ListIndex);
        if (count < 1) continue;
        all.count += count;
        const std::string name = gear_name(good.ItemId, good.Level, 0, NameForm::plain);
        // If several rows match, the last one is named. The same goes for gear that nobody can
        // wear.
        if (SellMode(app) && is_asked_for(app, good.ItemId)) all.asked_for = name;
        if (!SellMode(app) && is_piece(good.ItemId) && !has_wearer(app, good.ItemId))
            all.for_nobody = name;
        // The name includes the level for this comparison, so it is made before `dearest` can
        // change. The first chosen row has nothing to differ from. At equal prices, the earlier
        // row stays the dearest.
        if (price >= 0 && name != all.dearest) all.alike = false;
        if (good.Price <= price) continue;
        price = good.Price;
        all.dearest = name;
    }
    return all;
}

// Checks the room in the bag before the money, so a full bag is the reason given even if the party
// is also poor. The result is the highest count for the row in total, not how many can be added.
Room room_for(const GameLib& app, const HaveItem& row) {
    if (SellMode(app)) return room_for_sale(app, row);
    int room = row.Max;
    if (is_piece(row.ItemId)) {  // all weapons share one limit, and all armour shares another
        // With 10 free places and 4 other weapons in the basket, 6 are left for this row. Its own
        // count is skipped, as it is about to be replaced.
        int bag = ItemGetEmpty(app, row.ItemId);
        for (const HaveItem& good : all_goods(app))
            if (good.ListIndex != row.ListIndex &&
                GetItemGrp(good.ItemId) == GetItemGrp(row.ItemId))
                bag -= in_basket(app, good.ListIndex);
        room = std::min(room, bag);
    }
    if (room < 1) {
        std::string refusal =
            purse_of(app) == Purse::coins ? say::no_more_to_exchange : say::no_more_to_buy;
        // A full bag is mentioned only when the goods aren't sold out.
        if (!is_sold_out(app, row))
            refusal.append("\n").append(IsWeapon(row.ItemId)  ? say::no_room_for_weapons
                                        : IsArmor(row.ItemId) ? say::no_room_for_armour
                                                              : say::no_room_for_more);
        return {0, std::move(refusal)};
    }
    const std::int64_t left = money_beside(app, row);
    // Free goods skip the division and are limited by the room alone.
    if (row.Price > 0) room = static_cast<int>(std::min<std::int64_t>(room, left / row.Price));
    if (room > 0) return {room};
    switch (purse_of(app)) {
        case Purse::coins:
            return {0, say::too_few_elements};
        case Purse::stones:
            return {0, say::too_few_stones};
        default:
            return {0, say::too_little_gold};
    }
}

bool is_sold_out(const GameLib& app, const HaveItem& row) {
    return !SellMode(app) && is_sold(app, row);
}

// Looks at the money only. Whether the bag has room is up to room_for.
bool IsItemBuy(const GameLib& app, const HaveItem& row) {
    return money_beside(app, row) >= row.Price;
}

// Sets the count instead of adding to it. Too high a wish is lowered to the limit, and a negative
// one becomes 0.
void SetShopBuyNum(GameLib& app, const HaveItem& row, int count) {
    basket(app)[row.ListIndex] = std::clamp(count, 0, room_for(app, row).count);
}

// The price and the goods are taken before anything moves, since both depend on the basket.
// show_goods comes last, because it clears the counts that hand_over and take_home read. The
// result in `came_of_visit` is 1 after a purchase and 1 plus the variant after a sale.
bool trade_basket(GameLib& app) {
    const HaveItems goods = all_goods(app);
    const auto price = static_cast<int>(basket_price(app));
    const bool stones = purse_of(app) == Purse::stones;
    std::optional<Purchase> purchase;
    // Star stone purchases are opened before the payment and kept after the delivery, so both
    // belong to the same purchase. Other purses have none and count as kept.
    if (stones) purchase.emplace(app);
    if (SellMode(app)) {
        hand_over(app, goods);
        pay(app, price);
    } else {
        pay(app, -price);
        for (const HaveItem& good : goods)
            if (const int count = in_basket(app, good.ListIndex)) take_home(app, good, count);
    }
    set(app, place::came_of_visit, SellMode(app) ? 1 + get(app, place::shop_variant) : 1);
    const bool kept = !purchase || purchase->keep();
    show_goods(app);
    return kept;
}

}  // namespace seirinki
