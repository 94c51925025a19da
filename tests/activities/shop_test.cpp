/*
 * Checks the shops from opening to payment. shop_req opens a shop for one kind of trade, shop_rows
 * lists its goods, SetShopBuyNum puts a limited amount into the basket, and trade_basket exchanges
 * goods and money in one step. Rows are copies, so tests fetch them again after a change to the
 * basket or the stock. Single tests cover the limits and the reasons for a refusal; a random test
 * compares the party's belongings after thousands of trades with the result computed beforehand.
 */
#include "activities/shop.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <cstdlib>
#include <random>

#include "data/tables/shops.h"
#include "party/equip.h"
#include "party/equipped_gear.h"
#include "party/gear.h"
#include "party/gold_and_statistics.h"
#include "party/inventory_lists.h"
#include "party/names.h"
#include "party/outfits.h"
#include "party/roster.h"
#include "platform/purse.h"
#include "state/save_layout.h"
#include "support/test_game.h"

namespace seirinki {
namespace {

constexpr int kSweet = 0;  ///< an ordinary item
/// A value of `saved::shop_variant`: the party sells weapons and armour.
constexpr int kSellsGear = 1;
constexpr const char* kCannotBuyMore = "この商品をこれ以上購入することができません。";

struct Shops : testing::Test {
    TestGame game;
    GameLib& app = game.start_game(3).app;

    // Finds the row of an item as the shop shows it now. An item that isn't listed gives a default
    // HaveItem, so a caller that relies on the row should check it.
    HaveItem row(ItemGroup group, int item) const {
        const HaveItems rows = shop_rows(app, group);
        const auto found = std::ranges::find(rows, item, &HaveItem::ItemId);
        return found == rows.end() ? HaveItem{} : *found;
    }
};

TEST_F(Shops, BasketIsPaidAndDeliveredTogether) {
    set(app, saved::gold, 1000);
    shop_req(app, Trade::buy, 0, 0);
    const HaveItem item = shop_rows(app, ItemGroup::consumable).at(0);
    // The smaller of the shop's limit and what 1,000 gold can pay for. At a price of 30, for
    // example, the gold is enough for 33.
    const int max_count = std::min(item.Max, 1000 / item.Price),
              owned = get_have_item_num(app, item.ItemId);
    EXPECT_EQ(basket_room(app, item).count, max_count);
    // Far more than allowed, so the amount has to be cut down to max_count.
    SetShopBuyNum(app, item, 99999);
    EXPECT_EQ(basket_price(app), std::int64_t{max_count} * item.Price);
    EXPECT_EQ(get(app, saved::gold), 1000) << "nothing should be paid before the player confirms";
    ASSERT_TRUE(trade_basket(app));
    EXPECT_EQ(get(app, saved::gold), 1000 - max_count * item.Price);
    EXPECT_EQ(get_have_item_num(app, item.ItemId), owned + max_count);
    EXPECT_TRUE(is_basket_empty(app));
    EXPECT_EQ(get(app, saved::visit_result), 1)
        << "the shopkeeper should know that the party has bought something";

    set(app, saved::gold, item.Price - 1);
    // One gold less than the price has to be refused with a reason.
    EXPECT_FALSE(basket_room(app, row(ItemGroup::consumable, item.ItemId)).reason.empty());
}

TEST_F(Shops, UsedKeysReduceThePurchaseLimit) {
    constexpr int kTreasuryKey = 375, kDoors = 9;
    set(app, saved::treasury_keys_bought, 4);
    AddItem(app, kTreasuryKey, 1);
    shop_req(app, Trade::premium, 99, 0);
    const HaveItem keys = row(ItemGroup::key_item, kTreasuryKey);
    EXPECT_EQ(keys.Amount, 1);
    // The four keys bought earlier lower the limit to 9 - 4 = 5, whether or not they are still in
    // the bag. The one key in the bag appears as Amount and doesn't lower it further.
    EXPECT_EQ(keys.Max, kDoors - 4);
}

TEST_F(Shops, RowsReferToTheirItemsInTheFullList) {
    constexpr int kArms = 14, kSword = 70;
    shop_req(app, Trade::buy, kArms, 0);
    const HaveItems goods = listed_items(app);
    int listed = 0;
    for (const ItemGroup group : {ItemGroup::weapon, ItemGroup::armour}) {
        for (const HaveItem& row : shop_rows(app, group)) {
            EXPECT_EQ(goods.at(static_cast<std::size_t>(row.ListIndex)).ItemId, row.ItemId);
            EXPECT_EQ(row.Max, ItemGetEmpty(app, row.ItemId));
            ++listed;
        }
    }
    // Together the two groups must cover the whole list, so that no good is left out or shown
    // twice.
    EXPECT_EQ(listed, static_cast<int>(goods.size()));

    const int sword = add_new_gear(app, GearKind::weapon, kSword);
    set(app, saved::shop_variant, kSellsGear);
    shop_req(app, Trade::sell, 0, 0);
    const HaveItem sold = row(ItemGroup::weapon, kSword);
    // For a piece of gear, SoubiIndex is its position in the bag, the same number that
    // add_new_gear returned.
    EXPECT_EQ(sold.SoubiIndex, sword);
    // Pieces sell for half their price, rounded down.
    EXPECT_EQ(sold.Price, GetItemPrice(kSword) / 2);
    EXPECT_EQ(sold.Max, 1);
}

TEST_F(Shops, EquippedAndFavouriteGearCannotBeSold) {
    constexpr int kSword = 70;
    for (int i = 0; i < 3; ++i) add_new_gear(app, GearKind::weapon, kSword);
    const int locked = add_new_gear(app, GearKind::weapon, kSword);
    // Positions in the bag can change when other pieces are sold, so the piece is remembered by
    // its data_id and looked up by that at the end.
    const int record = gear_piece_at(app, GearKind::weapon, locked).data_id;
    set_gear_param(app, GearKind::weapon, record, gear_field::favourite_mark, 1);
    const int pieces = get_have_wep_num(app);
    set(app, saved::shop_variant, kSellsGear);
    shop_req(app, Trade::sell, 0, 0);
    const HaveItems rows = shop_rows(app, ItemGroup::weapon);
    // Only the three plain swords may be sold; the favourite and the equipped weapons are listed
    // with a different maximum.
    EXPECT_EQ(std::ranges::count(rows, 1, &HaveItem::Max), 3);
    // Tries every row, including those that can't be sold, so the trade shows that the basket
    // refuses them.
    for (const HaveItem& piece : rows) SetShopBuyNum(app, piece, 1);
    const int before = get(app, saved::gold);
    ASSERT_TRUE(trade_basket(app));
    EXPECT_EQ(get_have_wep_num(app), pieces - 3);
    // Each piece is rounded down by itself: at a price of 75, three pieces bring 3 * 37 = 111, not
    // 112.
    EXPECT_EQ(get(app, saved::gold), before + 3 * (GetItemPrice(kSword) / 2));
    EXPECT_GE(find_gear_in_bag(app, GearKind::weapon, record), 0);
}

/// The items and money that the party should have after a trade.
struct Ledger {
    /// How many of each item the party has, including weapons and armour.
    std::array<int, kMaxItemIds> items{};
    int gold, coins, stones;

    // Takes stock of the party's present belongings, so one ledger made before a trade and one
    // made after it can be compared.
    explicit Ledger(const GameLib& app)
        : gold(get(app, saved::gold)),
          coins(get(app, saved::energy_elements)),
          stones(kakin_dat_get(app)) {
        for (int item = 0; item < item_count(); ++item) {
            // Weapons and armour are single pieces, so they are counted by id, both in the bag and
            // equipped. Everything else has a plain count.
            const bool piece = IsWeapon(item) || IsArmor(item);
            items.at(static_cast<std::size_t>(item)) =
                piece ? get_have_gear_num(app, gear_kind(item), item,
                                          CountedGear::in_bag_and_equipped)
                      : item_get(app, item);
        }
    }
    // Returns a reference, so the caller can add to or take from whichever balance the shop uses.
    int& purse(ShopCurrency currency) {
        switch (currency) {
            case ShopCurrency::gold:
                return gold;
            case ShopCurrency::elements:
                return coins;
            default:
                return stones;
        }
    }
    // Compares all item counts and all three balances, so a change to something that wasn't traded
    // is noticed too.
    bool operator==(const Ledger&) const = default;
};

/// Trades random amounts in random shops, at random steps of the story.
struct RandomTrades : Shops {
    // Selling stands here twice and is therefore drawn twice as often as any other kind.
    static constexpr std::array kTrades{Trade::buy,
                                        Trade::sell,
                                        Trade::exchange,
                                        Trade::gear_exchange,
                                        Trade::sell_for_elements,
                                        Trade::seeds,
                                        Trade::sell,
                                        Trade::sell_accessories};
    // The fixed seed gives the same numbers in each run, so a failing trade can be reached again
    // by its index.
    std::mt19937 random{7};
    /// By trade: how many items have changed hands.
    std::array<int, 14> traded{};

    // Returns 0 to n - 1, so n must be above 0.
    int random_below(int n) { return static_cast<int>(random() % static_cast<unsigned>(n)); }
    int& traded_count(Trade trade) { return traded.at(static_cast<std::size_t>(trade)); }

    // Two times out of three the amount is below 5 million; otherwise it lies at most 998 below
    // the maximum, so that sales run into the limit.
    void set_random_gold() {
        set(app, saved::gold,
            random_below(3) ? random_below(5'000'000) : kMaxGold - random_below(999));
    }
    // As with gold: usually up to 998, otherwise at most 8 below the maximum.
    void set_random_coins() {
        set(app, saved::energy_elements,
            random_below(3) ? random_below(999) : kMaxEnergyElements - random_below(9));
    }
    void open_random_shop(Trade trade) {
        set(app, saved::save16(1 + random_below(11)), random_below(120));
        set(app, saved::exchange_fully_stocked, random_below(2));
        set(app, saved::map, random_below(20));
        set(app, saved::shop_variant, random_below(3));
        set(app, saved::shop_kind, random_below(5));
        // The last argument is 0 to 19 three times out of four and 99 otherwise.
        shop_req(app, trade, random_below(GDAT::item_shop_list.size()),
                 random_below(4) ? random_below(20) : 99);
    }
    /// Puts random items into the basket. Returns what the party should have after the trade.
    Ledger fill_basket(Trade trade) {
        Ledger expected(app);
        const bool sells = SellMode(app);
        // Refers to a balance inside `expected`, so the sums below go straight into the ledger
        // that is returned.
        int& purse = expected.purse(shop_currency(app));
        for (const ItemGroup group : shop_groups(app)) {
            const HaveItems rows = shop_rows(app, group);
            // The same row may be chosen more than once, and an amount may be cut down or refused.
            // Each group needs at least one row, because its size is the divisor.
            for (int choice = 0; choice < 3; ++choice)
                SetShopBuyNum(app, rows[random() % rows.size()], random_below(120));
            // Fetched again, because only new rows carry the amounts that the basket has accepted.
            // The ledger is built from these and not from the amounts asked for.
            for (const HaveItem& row : shop_rows(app, group)) {
                // Selling pays half the base price. If a shop asked for less than that, the party
                // could buy and resell at a profit without end.
                if (!sells && shop_currency(app) == ShopCurrency::gold) {
                    EXPECT_GE(row.Price, GetItemPrice(row.ItemId) / 2) << row.ItemId;
                }
                // Adds to the count instead of setting it, since several rows may refer to the
                // same item, such as single pieces of one weapon.
                expected.items.at(static_cast<std::size_t>(row.ItemId)) +=
                    sells ? -row.BuyCount : row.BuyCount;
                purse += row.Price * (sells ? row.BuyCount : -row.BuyCount);
                traded_count(trade) += row.BuyCount;
            }
        }
        return expected;
    }
    void expect_within_limits(const Ledger& ledger) const {
        EXPECT_TRUE(ledger.gold >= 0 && ledger.gold <= kMaxGold);
        EXPECT_TRUE(ledger.coins >= 0 && ledger.coins <= kMaxEnergyElements);
        EXPECT_GE(ledger.stones, 0);
        for (int item = 0; item < item_count(); ++item) {
            // Weapons and armour have no limit for each id; the weapons are checked as a whole
            // below.
            if (IsWeapon(item) || IsArmor(item)) continue;
            EXPECT_LE(item_get(app, item), kMaxItemCount);
        }
        EXPECT_LE(get_have_wep_num(app), get_now_wep_have_max(app));
    }
};

// In every shop and at every step of the story, the price shown is the price paid, everything
// arrives once, nothing exceeds its maximum, and nothing sells for more than it costs.
TEST_F(RandomTrades, AddUp) {
    const char* trades = std::getenv("TRADES");  // 100000 take some minutes
    const int count = trades ? std::atoi(trades) : 4'000;
    // Stops at the first failure, so that its message isn't buried under those of later trades.
    for (int i = 0; i < count && !HasFailure(); ++i) {
        // Gold is set anew at trades 0, 50, 100 and so on, coins one trade later. In between, the
        // balances carry over from trade to trade.
        if (i % 50 == 0) set_random_gold();
        if (i % 50 == 1) set_random_coins();
        Trade trade = kTrades.at(random() % kTrades.size());
        // With the default of 4,000 trades this happens eight times, at 0, 500 and so on up to
        // 3,500.
        if (i % 500 == 0) {  // rare, because each trade with star stones writes to the disk
            trade = Trade::premium;
            kakin_dat_set(app, random_below(2'000), false);
        }
        SCOPED_TRACE("trade " + std::to_string(i) + " of kind " +
                     std::to_string(static_cast<int>(trade)));
        open_random_shop(trade);
        const Ledger expected = fill_basket(trade);
        // The basket may be empty if all amounts drawn were 0 or refused; the trade is expected to
        // succeed then as well.
        ASSERT_TRUE(trade_basket(app));
        const Ledger now(app);
        EXPECT_TRUE(now == expected) << "the party's belongings are wrong";
        expect_within_limits(now);
    }
    // A kind that never moved an item would pass every comparison above without testing anything.
    for (const Trade trade : {Trade::buy, Trade::sell, Trade::exchange, Trade::sell_for_elements,
                              Trade::seeds, Trade::premium})
        EXPECT_GT(traded_count(trade), 0) << static_cast<int>(trade);
}

TEST_F(Shops, RandomShopGearCanBeBoughtOnce) {
    constexpr int kArms = 14, kSellsArms = 1;
    set(app, saved::shop_kind, kSellsArms);
    set(app, saved::gold, 9'000'000);
    // Sets up the shop's random gear, so it has to come before the shop is opened.
    set_shop_level_req(app, kArms);
    shop_req(app, Trade::buy, kArms, 0);
    // Keeps only the rows for random gear, whose ShopHensu is kBagSlots or more. Each call fetches
    // the rows again, so it reflects what was bought in the meantime.
    const auto random_gear = [&] {
        HaveItems rows = shop_rows(app, ItemGroup::weapon);
        std::erase_if(rows, [](const HaveItem& row) { return row.ShopHensu < kBagSlots; });
        return rows;
    };
    ASSERT_EQ(random_gear().size(), 3u);
    const HaveItem piece = random_gear()[0];
    SetShopBuyNum(app, piece, 5);
    // Five were asked for, but the basket holds one, as there is only one such piece.
    EXPECT_EQ(basket_price(app), piece.Price);
    EXPECT_EQ(basket_room(app, random_gear()[1]).count, 1)
        << "with one weapon in the basket, there should be room for one more";
    ASSERT_TRUE(trade_basket(app));
    EXPECT_EQ(basket_room(app, random_gear()[0]).reason, kCannotBuyMore);
    // Setting up the random gear again replaces the piece that was sold, so the first row can be
    // bought once more.
    set_shop_level_req(app, kArms);
    shop_req(app, Trade::buy, kArms, 0);
    EXPECT_EQ(basket_room(app, random_gear()[0]).count, 1);
}

TEST_F(Shops, EnhancedShopGearCanBeBoughtOnce) {
    constexpr int kArms = 15, kSword = 66, kForged = 5;
    set(app, saved::gold, 9'999);
    // Opens the shop anew on each call, so after the purchase the row shows whether the shop still
    // remembers the sale.
    const auto forged = [&] {
        shop_req(app, Trade::buy, kArms, 0);
        const HaveItems rows = shop_rows(app, ItemGroup::weapon);
        // The id alone isn't enough to pick the enhanced sword, so the level has to match too.
        const auto row = std::ranges::find_if(rows, [](const HaveItem& good) {
            return good.ItemId == kSword && good.Level == kForged;
        });
        return row == rows.end() ? HaveItem{} : *row;
    };
    EXPECT_EQ(basket_room(app, forged()).count, 1);
    SetShopBuyNum(app, forged(), 1);
    ASSERT_TRUE(trade_basket(app));
    EXPECT_EQ(basket_room(app, forged()).reason, kCannotBuyMore);
}

TEST_F(Shops, PurchaseWithTooLittleGoldIsRefused) {
    const int price = GDAT::item_price_tbl[kSweet];
    set(app, saved::gold, 2 * price - 1);
    shop_req(app, Trade::buy, 0, 0);
    const HaveItem sweet = row(ItemGroup::consumable, kSweet);
    SetShopBuyNum(app, sweet, 2);
    // The gold is one short of two sweets. At a price of 10, for instance, 19 gold pay for one,
    // and the second is dropped.
    EXPECT_EQ(basket_price(app), price)
        << "the player should only be able to choose as much as the party can pay for";
    set(app, saved::gold, price - 1);
    // Empties the basket, so the refusal comes only from the gold, which is now one below the
    // price of a single sweet.
    SetShopBuyNum(app, sweet, 0);
    EXPECT_EQ(basket_room(app, sweet).reason, "ＧＯＬＤが足りないため、購入できません。");
}

TEST_F(Shops, PurchaseWithAFullBagIsRefused) {
    constexpr int kArms = 14;
    const auto weapon = [&](int index) { return shop_rows(app, ItemGroup::weapon).at(index); };
    set(app, saved::gold, 99'999);
    item_set(app, kSweet, kMaxItemCount);
    shop_req(app, Trade::buy, 0, 0);
    EXPECT_EQ(basket_room(app, row(ItemGroup::consumable, kSweet)).reason,
              kCannotBuyMore + std::string("\nもう、持ちきれないほどあります。"));

    while (ItemGetEmpty(app, kFirstWeapon) > 1) add_new_gear(app, GearKind::weapon, kFirstWeapon);
    shop_req(app, Trade::buy, kArms, 0);
    // The loop above has left room for exactly one weapon, so one of the five is accepted.
    SetShopBuyNum(app, weapon(0), 5);
    EXPECT_EQ(weapon(0).BuyCount, 1);
    // The bag itself still has that place, but the weapon in the basket has claimed it.
    EXPECT_EQ(basket_room(app, weapon(1)).reason,
              kCannotBuyMore + std::string("\n武器は、もう持ちきれません。"));
    // A refusal for lack of room must not be taken for an empty shelf.
    EXPECT_FALSE(is_sold_out(app, weapon(1)));
}

TEST_F(Shops, SaleBeyondTheGoldLimitIsRefused) {
    constexpr int kSellsItems = 2;
    item_set(app, kSweet, 1);
    set(app, saved::gold, kMaxGold - 9);
    set(app, saved::shop_variant, kSellsItems);
    shop_req(app, Trade::sell, 0, 0);
    // Only 9 more gold fit into the purse, and a single sweet already brings more than that.
    EXPECT_EQ(basket_room(app, row(ItemGroup::consumable, kSweet)).reason,
              "ＧＯＬＤが持ちきれなくなります。\nこれ以上は売れません。");
}

TEST_F(Shops, AccessoriesOfOtherOutfitsCannotBeSold) {
    constexpr int kRing = 257, kForElements = 2;
    AddItem(app, kRing, 2);
    // Moves on to the second outfit, so the ring is worn there and not in the outfit that is
    // active during the sale.
    equip_next_outfit(app, 0);
    ASSERT_TRUE(item_soubi_sub(app, equip_slot::accessory1, kRing, 0));
    for (int i = 0; i < 2; ++i) equip_next_outfit(app, 0);  // back to the first outfit
    set(app, saved::shop_kind, kForElements);
    shop_req(app, Trade::sell_for_elements, 0, 0);
    // The party has two rings and one belongs to the other outfit, so one may go.
    EXPECT_EQ(row(ItemGroup::accessory, kRing).Max, 1);
    AddItem(app, kRing, -1);
    // Opened again, so that the rows are made from the new count. The last ring is still listed,
    // but it is refused with a reason.
    shop_req(app, Trade::sell_for_elements, 0, 0);
    const HaveItem last = row(ItemGroup::accessory, kRing);
    ASSERT_EQ(last.ItemId, kRing);
    EXPECT_FALSE(basket_room(app, last).reason.empty());
}

TEST_F(Shops, RefusalToSellEquippedGearNamesItsWearer) {
    set(app, saved::shop_variant, kSellsGear);
    // The position in the bag of the weapon worn by member 1, used below to find its row.
    const int worn = equipped_position(app, GearKind::weapon, 1);
    ASSERT_GE(worn, 0);
    shop_req(app, Trade::sell, 0, 0);
    const HaveItems rows = shop_rows(app, ItemGroup::weapon);
    const auto row = std::ranges::find(rows, worn, &HaveItem::SoubiIndex);
    ASSERT_NE(row, rows.end());
    SetShopBuyNum(app, *row, 1);
    // The basket ignores the amount without an error; the reason has to be asked for through
    // basket_room.
    EXPECT_TRUE(is_basket_empty(app));
    EXPECT_EQ(basket_room(app, *row).reason, "この武器は売却することができません。\n" +
                                                 get_chr_name(app, 1) + "が身につけています。");
    // The shop doesn't show pieces of absent members, whom the player may not know yet.
    SetCharaID(app, 1, -1);
    // The list must be built again after member 1 has left, and the piece that was listed with a
    // refusal before is now missing altogether.
    shop_req(app, Trade::sell, 0, 0);
    for (const HaveItem& other : shop_rows(app, ItemGroup::weapon))
        EXPECT_NE(other.SoubiIndex, worn);
}

}  // namespace
}  // namespace seirinki
