#include "activities/shop.h"

#include <algorithm>
#include <array>
#include <optional>

#include "activities/purchase.h"
#include "activities/sub_quests.h"
#include "activities/synthesis.h"
#include "common/counted_actions.h"
#include "common/notify.h"
#include "data/tables/shops.h"
#include "messages/shops.h"
#include "party/equipped_gear.h"
#include "party/formations.h"
#include "party/gear.h"
#include "party/gear_names.h"
#include "party/gold_and_statistics.h"
#include "party/names.h"
#include "party/outfits.h"
#include "party/party.h"
#include "party/prices.h"
#include "party/roster.h"
#include "party/shop_stock.h"
#include "party/story_points.h"
#include "platform/purse.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

/// Values of `saved::shop_kind`.
enum Kind : int { kArms = 1, kGuild = 2, kTickets = 3 };
/// Values of `saved::shop_variant` if the party sells things, and if the shop has seeds.
constexpr int kSellsGear = 1, kSeedsForGold = 1;

constexpr int kTreasuryKey = 375;

bool is_weapon_or_armour(int item) { return IsWeapon(item) || IsArmor(item); }
bool is_weapon_or_armour(ItemGroup group) {
    return group == ItemGroup::weapon || group == ItemGroup::armour;
}

bool can_party_equip(const GameLib& app, int item) {
    for (int i = 0; i < player_num_get(app); ++i)
        if (CanSoubiChara(GetCharaID(app, i), item)) return true;
    return false;
}

HaveItems shop_goods(int shop, int level) {
    const auto stocks = GDAT::item_shop_list[shop];
    int current = 0;  // the last stock whose level the story has reached
    for (int i = 0; i < stocks.size(); ++i)
        if (stocks[i].level <= level) current = i;
    HaveItems goods;
    for (const ShopGood& good : stocks[current].goods) {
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
void add_random_gear(GameLib& app, HaveItems& goods) {
    const int shop = GetMapShopLvTblIdx(get(app, saved::map));
    for (const GearKind gear : {GearKind::weapon, GearKind::armour}) {
        if (is_stock_outdated(app, gear)) shop_random_reset(app, gear);
        for (const int position : shop_stock_positions(app, gear, shop)) {
            const int item = gear_piece_at(app, gear, position).item;
            const int level = gear_level(app, gear, position);
            goods.push_back({.ItemId = item,
                             .Price = gear_price(item, level),
                             .Level = level,
                             .ShopHensu = position});
        }
    }
}

const List<ElementGood>& exchange_table(const GameLib& app) {
    return get(app, saved::shop_kind) == kGuild ? GDAT::item_guild_shop_tbl
                                                : GDAT::item_tiketto_shop_tbl;
}

/// The number of rows of the guild's table that are for sale at first, and after each point of the
/// story that adds more of them.
constexpr int kInitialRows = 6, kSecondStageRows = 13, kThirdStageRows = 25, kLastStageRows = 37;

int guild_row_count(const GameLib& app) {
    if (has_reached(app, StoryPoint::empire_exchange)) return kLastStageRows;
    if (has_reached(app, StoryPoint::tower_exchange)) return kThirdStageRows;
    return has_reached(app, StoryPoint::centria_exchange) ? kSecondStageRows : kInitialRows;
}

/// Whether the guild offers an item while `row_count` rows are for sale. It offers each of the
/// first rings only in one of the first two stages, because better rings replace them.
bool is_offered_at_stage(int item, int row_count) {
    constexpr int kFirstStageRing = 257, kSecondStageRing = 263, kLastStagedRing = 268;
    if (item > kLastStagedRing) return true;
    if (row_count == kInitialRows) return item >= kFirstStageRing && item < kSecondStageRing;
    return row_count == kSecondStageRows && item >= kSecondStageRing;
}

/// Returns the weapons and armour of an exchange, or all its other goods, depending on the trade.
/// Goods that are sold only once come first.
HaveItems exchange_goods(const GameLib& app) {
    constexpr int kFirstOneTimeFlag = 4447;  // the saved short for item 0; others follow by item id
    const bool is_guild = get(app, saved::shop_kind) == kGuild;
    const bool sells_gear = current_trade(app) == Trade::gear_exchange;
    const bool sells_later_rows = get(app, saved::exchange_fully_stocked) == 1;
    const auto& table = exchange_table(app);
    const int row_count = is_guild ? guild_row_count(app) : table.size();
    HaveItems goods, one_time_goods;
    for (int row = 0; row < table.size(); ++row) {
        const auto [price, item] = table[row];
        if (is_weapon_or_armour(item) != sells_gear) continue;
        if (row >= row_count) {
            if (sells_later_rows)
                one_time_goods.push_back(
                    {.ItemId = item, .Price = price, .ShopHensu = item + kFirstOneTimeFlag});
        } else if (!is_guild || is_offered_at_stage(item, row_count)) {
            goods.push_back({.ItemId = item, .Price = price});
        }
    }
    std::ranges::sort(goods, {}, &HaveItem::ItemId);
    goods.insert(goods.begin(), one_time_goods.begin(), one_time_goods.end());
    return goods;
}

HaveItems seed_goods(const GameLib& app) {
    const bool uses_gold = get(app, saved::shop_variant) == kSeedsForGold;
    HaveItems goods;
    for (const SeedGood& seed : GDAT::item_seed_shop_tbl) {
        const int price = uses_gold ? seed.gold_price : seed.element_price;
        if (price >= 0) goods.push_back({.ItemId = seed.item, .Price = price});
    }
    return goods;
}

/// Whether an item isn't for sale in the star stone shop yet, because the player hasn't seen the
/// ending. A single アレキサンドライト could be sold for enough money to equip a whole party.
bool is_locked_until_ending(const GameLib& app, int item) {
    constexpr int kAlexandrite = 61;
    return item == kAlexandrite && !has_reached(app, StoryPoint::ending);
}

HaveItems premium_goods(const GameLib& app) {
    constexpr int kItemZeroCode = 9999;  // stands for item 0 in the table
    HaveItems goods;
    for (const PremiumGood& good : GDAT::kakin_item_para) {
        if (is_locked_until_ending(app, good.item)) continue;
        const int item = good.item == kItemZeroCode ? 0 : good.item;
        goods.push_back({.ItemId = item, .Price = good.price, .ShopHensu = good.bought_variable});
    }
    return goods;
}

/// Returns the price of an item in an exchange, or 0 if it has none. The exchange buys items for
/// half of that price.
int exchange_price(const GameLib& app, int item) {
    const auto& table = exchange_table(app);
    const auto good = std::ranges::find(table, item, &ElementGood::item);
    return good == table.end() ? 0 : good->price;
}

/// Returns why the party can't sell a piece of equipment: a character wears it, or it is a
/// favourite. Empty if the party can sell it.
std::string sale_refusal(const GameLib& app, int item, int position) {
    const GearKind gear = gear_kind(item);
    const int wearer = gear_piece_at(app, gear, position).character;
    if (wearer >= 0) return message::worn_by(get_chr_name(app, wearer));
    return is_favourite(app, gear, position) ? message::is_favourite : "";
}

/// Returns the positions of all pieces in the bag and of those that party members wear. Leaves out
/// characters who aren't in the party, because the player may not know them yet.
std::vector<int> party_gear_positions(const GameLib& app, GearKind gear) {
    std::vector<int> positions = sorted_bag_positions(app, gear);
    for (int c = 0; c < kCharacters; ++c) {
        const int equipped = equipped_position(app, gear, c);
        if (equipped >= 0 && IsChrInParty(app, c)) positions.push_back(equipped);
    }
    return positions;
}

int owned_gear_count(const GameLib& app, int item) {
    const GearKind gear = gear_kind(item);
    return static_cast<int>(
        std::ranges::count(party_gear_positions(app, gear), item,
                           [&](int position) { return gear_piece_at(app, gear, position).item; }));
}

/// Returns how many of an item the party has. Treasury keys that have opened a door don't count.
int owned_item_count(const GameLib& app, int item) {
    return item == kTreasuryKey ? item_get(app, item) : get_have_item_num(app, item);
}

/// Returns the party's items for which `item_price` is above 0, without weapons and armour. Items
/// that the party has to keep are listed with an amount of 0.
HaveItems sellable_items(const GameLib& app, auto item_price) {
    HaveItems goods;
    for (int item = 0; item < item_count(); ++item) {
        if (is_weapon_or_armour(item)) continue;
        const int count = item_get(app, item), price = item_price(item);
        if (count > 0 && price > 0)
            goods.push_back({.ItemId = item,
                             .Amount = std::max(0, count - reserved_count_for_outfits(app, item)),
                             .Price = price});
    }
    return goods;
}

/// Returns the party's weapons and armour that have a price. Pieces that the party has to keep are
/// listed with an amount of 0.
HaveItems sellable_gear(const GameLib& app) {
    HaveItems goods;
    for (const GearKind gear : {GearKind::weapon, GearKind::armour}) {
        for (const int position : party_gear_positions(app, gear)) {
            const int item = gear_piece_at(app, gear, position).item, price = GetItemPrice(item);
            if (price <= 0) continue;
            const bool can_sell = sale_refusal(app, item, position).empty();
            goods.push_back({.ItemId = item,
                             .Amount = can_sell ? 1 : 0,
                             .Price = price,
                             .Level = gear_level(app, gear, position),
                             .SoubiIndex = position});
        }
    }
    return goods;
}

HaveItems trade_items(GameLib& app) {
    const auto accessory_price = [](int item) {
        return GetItemGrp(item) == ItemGroup::accessory ? GetItemPrice(item) : 0;
    };
    switch (current_trade(app)) {
        case Trade::sell:
            if (get(app, saved::shop_variant) == kSellsGear) return sellable_gear(app);
            return sellable_items(app, GetItemPrice);
        case Trade::sell_accessories:
            return sellable_items(app, accessory_price);
        case Trade::sell_for_elements:
            return sellable_items(app, [&](int item) { return exchange_price(app, item); });
        case Trade::exchange:
        case Trade::gear_exchange:
            return exchange_goods(app);
        case Trade::seeds:
            return seed_goods(app);
        case Trade::premium:
            return premium_goods(app);
        default: {
            HaveItems goods = shop_goods(app.shopID, app.shopLV);
            if (get(app, saved::shop_kind) == kArms) add_random_gear(app, goods);
            return goods;
        }
    }
}

std::vector<int>& basket(GameLib& app) { return app.saveShopBuyCountList; }
int basket_count(const GameLib& app, int row) { return app.saveShopBuyCountList[row]; }

/// Returns the price of an item. Shops buy items for half of the price at which they sell them.
int trade_price(const GameLib& app, const HaveItem& entry) {
    return SellMode(app) ? entry.Price / 2 : entry.Price;
}

// `ShopHensu` shows where the sale of a good is recorded that can be bought only once:
// - random weapons and armour: position of the piece, at least `kBagSlots`
// - other weapons and armour: number of the sold-out flag, lower than `kBagSlots`
// - all other items: index of the saved short
// It is -1 for goods without a limit.
bool is_random_gear(const HaveItem& entry) {
    return is_weapon_or_armour(entry.ItemId) && entry.ShopHensu >= kBagSlots;
}
bool is_sold(const GameLib& app, const HaveItem& entry) {
    if (entry.ShopHensu < 0) return false;
    if (is_random_gear(entry)) return is_stock_sold(app, gear_kind(entry.ItemId), entry.ShopHensu);
    return is_weapon_or_armour(entry.ItemId) ? IsShopSoldOut(app, entry.ShopHensu)
                                             : get(app, saved::save16(entry.ShopHensu)) != 0;
}
void mark_sold(GameLib& app, const HaveItem& entry) {
    if (entry.ShopHensu < 0) return;
    if (is_random_gear(entry))
        return mark_stock_sold(app, gear_kind(entry.ItemId), entry.ShopHensu);
    if (is_weapon_or_armour(entry.ItemId))
        SetSoldout(app, entry.ShopHensu);
    else
        set(app, saved::save16(entry.ShopHensu), 1);
}

int max_trade_count(const GameLib& app, const HaveItem& entry) {
    if (SellMode(app)) return entry.Amount;
    if (is_sold(app, entry)) return 0;
    const int room = std::max(0, ItemGetEmpty(app, entry.ItemId));
    const bool is_sold_once = entry.ShopHensu >= 0;
    return is_sold_once ? std::min(room, 1) : room;
}

void change_money(GameLib& app, int amount) {
    switch (shop_currency(app)) {
        case ShopCurrency::gold:
            return hen_gold_add(app, amount);
        case ShopCurrency::elements:
            return add_energy_elements(app, amount);
        case ShopCurrency::stones:
            return void(kakin_dat_add(app, amount, kStoreLater));
    }
}

/// Learns the formation that a scroll teaches. Does nothing for other items.
void learn_from_scroll(GameLib& app, int item) {
    constexpr int kFirstScroll = 373, kScrolls = 2, kFirstScrollFormation = 19;
    const int scroll = item - kFirstScroll;
    if (scroll >= 0 && scroll < kScrolls) SetJinkeiMaster(app, kFirstScrollFormation + scroll);
}

/// Counts a purchase for missions.
void count_purchase(GameLib& app, int item) {
    constexpr int kFirstRing = kFirstAccessory, kRings = 34;
    const bool is_ring = item >= kFirstRing && item < kFirstRing + kRings;
    if (current_trade(app) == Trade::buy) count_action(app, CountedAction::bought_item);
    if (current_trade(app) == Trade::exchange && is_ring)
        count_action(app, CountedAction::exchanged_ring);
}

void receive_bought_item(GameLib& app, const HaveItem& entry, int count) {
    if (is_weapon_or_armour(entry.ItemId)) {
        for (int i = 0; i < count; ++i)
            add_new_gear(app, gear_kind(entry.ItemId), entry.ItemId, std::array{entry.Level});
    } else {
        AddItem(app, entry.ItemId, count);
        if (entry.ItemId == kTreasuryKey) add(app, saved::treasury_keys_bought, count);
        learn_from_scroll(app, entry.ItemId);
    }
    mark_sold(app, entry);
    count_purchase(app, entry.ItemId);
}

/// Removes the sold items from the bag. All weapons and armour are removed together, because
/// removing one piece changes the positions of the others.
void remove_sold_items(GameLib& app, const HaveItems& goods) {
    std::vector<int> weapons, armour;
    for (const HaveItem& entry : goods) {
        const int count = basket_count(app, entry.ListIndex);
        if (count < 1) continue;
        if (IsWeapon(entry.ItemId))
            weapons.push_back(entry.SoubiIndex);
        else if (IsArmor(entry.ItemId))
            armour.push_back(entry.SoubiIndex);
        else
            AddItem(app, entry.ItemId, -count);
    }
    discard_gear(app, GearKind::weapon, weapons);
    discard_gear(app, GearKind::armour, armour);
}

/// Returns the money that is left for this row after paying for the rest of the basket.
std::int64_t money_left_for(const GameLib& app, const HaveItem& row) {
    const std::int64_t row_total = std::int64_t{row.Price} * basket_count(app, row.ListIndex);
    return std::max<std::int64_t>(0, GetShopGold(app) - (basket_price(app) - row_total));
}

/// Returns the text that says why the party has to keep the items of a row.
std::string unsellable_text(const GameLib& app, const HaveItem& row) {
    if (!is_weapon_or_armour(row.ItemId)) return message::is_in_an_outfit;
    const std::string reason = sale_refusal(app, row.ItemId, row.SoubiIndex);
    return IsWeapon(row.ItemId) ? message::weapon_stays(reason) : message::armour_stays(reason);
}

BasketRoom sale_room(const GameLib& app, const HaveItem& row) {
    if (row.Max < 1) return {0, unsellable_text(app, row)};
    const bool for_elements = shop_currency(app) == ShopCurrency::elements;
    const std::int64_t row_total = std::int64_t{row.Price} * basket_count(app, row.ListIndex);
    // The party's money after the sale of everything else in the basket.
    const std::int64_t balance = GetShopGold(app) + basket_price(app) - row_total;
    const std::int64_t capacity = (for_elements ? kMaxEnergyElements : kMaxGold) - balance;
    const auto count = row.Price > 0 ? std::clamp<std::int64_t>(capacity / row.Price, 0, row.Max)
                                     : std::int64_t{row.Max};
    if (count > 0) return {static_cast<int>(count)};
    return {0, for_elements ? message::too_many_elements_to_sell : message::too_much_gold_to_sell};
}

/// Returns how many of a row's item the party could take if it had enough money. Weapons share one
/// limit, and armour shares another.
int free_basket_count(const GameLib& app, const HaveItem& row) {
    if (!is_weapon_or_armour(row.ItemId)) return row.Max;
    int free_slots = ItemGetEmpty(app, row.ItemId);
    for (const HaveItem& entry : listed_items(app))
        if (entry.ListIndex != row.ListIndex && GetItemGrp(entry.ItemId) == GetItemGrp(row.ItemId))
            free_slots -= basket_count(app, entry.ListIndex);
    return std::min(row.Max, free_slots);
}

/// Returns the text that says that an item is sold out, or that the party has no room for it.
std::string no_room_text(const GameLib& app, const HaveItem& row) {
    const std::string refusal = shop_currency(app) == ShopCurrency::elements
                                    ? message::no_more_to_exchange
                                    : message::no_more_to_buy;
    if (is_sold_out(app, row)) return refusal;
    if (IsWeapon(row.ItemId)) return refusal + "\n" + message::no_room_for_weapons;
    if (IsArmor(row.ItemId)) return refusal + "\n" + message::no_room_for_armour;
    return refusal + "\n" + message::no_room_for_more;
}

std::string no_money_text(const GameLib& app) {
    switch (shop_currency(app)) {
        case ShopCurrency::elements:
            return message::too_few_elements;
        case ShopCurrency::stones:
            return message::too_few_stones;
        default:
            return message::too_little_gold;
    }
}

enum ShopNews : int { kNewGoods, kExchangeOpened };  ///< rows of `notifyDataTbl`

void show_shop_news(GameLib& app, int entry, std::string_view shop = {}) {
    const NotifyData notice = GDAT::notifyDataTbl[entry];
    story_notify_req(app, notice.headMsg, Format(notice.bodyMsg, {shop}));
}

/// Returns what the event learns about a trade: 1 = bought, 2 = sold equipment, 3 = sold other
/// items.
int trade_result(const GameLib& app) {
    constexpr int kBought = 1;
    return SellMode(app) ? kBought + get(app, saved::shop_variant) : kBought;
}

void refresh_items_and_clear_basket(GameLib& app) {
    set_listed_items(app, trade_items(app));
    basket(app).assign(static_cast<std::size_t>(app.sys->wk.get_item_list_cnt), 0);
}

}  // namespace

void set_notify_data(GameLib& app, int index) {
    if (index > 0 && index <= GDAT::notifyDataTbl.size()) show_shop_news(app, index - 1, "お店");
}

void set_shop_level_req(GameLib& app, int shop) {
    show_shop_news(app, kNewGoods, GDAT::shop_name_tbl[shop]);
    shop_random_reset(app, GearKind::weapon);
    shop_random_reset(app, GearKind::armour);
}

void set_koukan_level_req(GameLib& app) { show_shop_news(app, kExchangeOpened); }

void shop_req(GameLib& app, Trade trade, int shop, int level) {
    set(app, saved::shop_request, static_cast<int>(trade));
    app.shopID = std::clamp(shop, 0, GDAT::item_shop_list.size() - 1);
    app.shopLV = level;
    refresh_items_and_clear_basket(app);
}

void menu_shop_ret(GameLib& app) {
    basket(app).clear();
    set(app, saved::shop_request, 0);
}

Trade current_trade(const GameLib& app) {
    return static_cast<Trade>(get(app, saved::shop_request));
}

bool SellMode(const GameLib& app) {
    const Trade trade = current_trade(app);
    return trade == Trade::sell || trade == Trade::sell_for_elements ||
           trade == Trade::sell_accessories;
}

bool is_arms_shop(const GameLib& app) { return get(app, saved::shop_kind) == kArms; }
bool sells_tickets(const GameLib& app) { return get(app, saved::shop_kind) == kTickets; }

ShopCurrency shop_currency(const GameLib& app) {
    switch (current_trade(app)) {
        case Trade::exchange:
        case Trade::gear_exchange:
        case Trade::sell_for_elements:
            return ShopCurrency::elements;
        case Trade::seeds:
            return get(app, saved::shop_variant) == kSeedsForGold ? ShopCurrency::gold
                                                                  : ShopCurrency::elements;
        case Trade::premium:
            return ShopCurrency::stones;
        default:
            return ShopCurrency::gold;
    }
}

int GetShopGold(const GameLib& app) {
    const ShopCurrency currency = shop_currency(app);
    if (currency == ShopCurrency::stones) return kakin_dat_get(app);
    return get(app, currency == ShopCurrency::elements ? saved::energy_elements : saved::gold);
}

bool IsShopAyasiya(const GameLib& app) {
    constexpr int kArenaShopLevel = 99;
    return current_trade(app) == Trade::buy && app.shopLV == kArenaShopLevel;
}

std::vector<ItemGroup> shop_groups(const GameLib& app) {
    using enum ItemGroup;
    std::vector<ItemGroup> groups;
    for (const ItemGroup group : {consumable, enhancer, weapon, armour, accessory, key_item})
        if (!listed_items_in(app, group).empty()) groups.push_back(group);
    return groups;
}

HaveItems shop_rows(const GameLib& app, ItemGroup group) {
    HaveItems rows;
    for (const HaveItem& entry : listed_items_in(app, group)) {
        const int owned = is_weapon_or_armour(group) ? owned_gear_count(app, entry.ItemId)
                                                     : owned_item_count(app, entry.ItemId);
        rows.push_back(entry);
        HaveItem& row = rows.back();
        row.Amount = owned;
        row.Price = trade_price(app, entry);
        row.Max = max_trade_count(app, entry);
        row.BuyCount = basket_count(app, entry.ListIndex);
    }
    return rows;
}

std::int64_t basket_price(const GameLib& app) {
    std::int64_t sum = 0;
    for (const HaveItem& entry : listed_items(app))
        sum += std::int64_t{trade_price(app, entry)} * basket_count(app, entry.ListIndex);
    return sum;
}

bool is_basket_empty(const GameLib& app) {
    return std::ranges::all_of(app.saveShopBuyCountList, [](int count) { return count == 0; });
}

BasketSummary basket_summary(const GameLib& app) {
    BasketSummary summary;
    int max_price = -1;
    for (const HaveItem& entry : listed_items(app)) {
        const int count = basket_count(app, entry.ListIndex);
        if (count < 1) continue;
        summary.count += count;
        const std::string name = gear_name(entry.ItemId, entry.Level, 0, NameMarkup::plain);
        if (SellMode(app)) {
            if (is_needed_for_quest(app, entry.ItemId)) summary.quest_item = name;
        } else if (is_weapon_or_armour(entry.ItemId) && !can_party_equip(app, entry.ItemId)) {
            summary.unusable_gear = name;
        }
        const bool is_first = max_price < 0;
        if (!is_first && name != summary.most_expensive_item) summary.is_single_item = false;
        if (entry.Price > max_price) {
            max_price = entry.Price;
            summary.most_expensive_item = name;
        }
    }
    return summary;
}

BasketRoom basket_room(const GameLib& app, const HaveItem& row) {
    if (SellMode(app)) return sale_room(app, row);
    const int free_count = free_basket_count(app, row);
    if (free_count < 1) return {0, no_room_text(app, row)};
    if (row.Price <= 0) return {free_count};
    const std::int64_t affordable_count = money_left_for(app, row) / row.Price;
    if (affordable_count < 1) return {0, no_money_text(app)};
    return {static_cast<int>(std::min<std::int64_t>(free_count, affordable_count))};
}

bool is_sold_out(const GameLib& app, const HaveItem& row) {
    return !SellMode(app) && is_sold(app, row);
}

bool IsItemBuy(const GameLib& app, const HaveItem& row) {
    return money_left_for(app, row) >= row.Price;
}

void SetShopBuyNum(GameLib& app, const HaveItem& row, int count) {
    basket(app)[row.ListIndex] = std::clamp(count, 0, basket_room(app, row).count);
}

bool trade_basket(GameLib& app) {
    const HaveItems goods = listed_items(app);
    const auto price = static_cast<int>(basket_price(app));
    const bool uses_stones = shop_currency(app) == ShopCurrency::stones;
    std::optional<Transaction> transaction;
    if (uses_stones) transaction.emplace(app);
    if (SellMode(app)) {
        remove_sold_items(app, goods);
        change_money(app, price);
    } else {
        change_money(app, -price);
        for (const HaveItem& entry : goods)
            if (const int count = basket_count(app, entry.ListIndex))
                receive_bought_item(app, entry, count);
    }
    set(app, saved::visit_result, trade_result(app));
    const bool is_stored = !transaction || transaction->commit();
    refresh_items_and_clear_basket(app);
    return is_stored;
}

}  // namespace seirinki
