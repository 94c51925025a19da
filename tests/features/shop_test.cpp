/*
 * Fills baskets in the shop and checks what the deal does to gold, bag and stock. Each test sets
 * the kind of shop, opens it, takes rows from it, puts them into the basket and then trades. Rows
 * are a snapshot of the opened shop, so they are fetched again after a deal. One long run of
 * random trades looks for any way to gain wealth.
 */
#include "features/shop.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <random>

#include "data/tables/shops.h"
#include "party/gear.h"
#include "party/goods.h"
#include "party/names.h"
#include "party/roster.h"
#include "party/worn.h"
#include "state/save_map.h"
#include "support/test_game.h"

namespace seirinki {
namespace {

struct Shops : testing::Test {
    TestGame game;
    GameLib& app = game.begin(3).app;

    // Finds the first row of an item in a group. A missing item gives an empty row instead of an
    // error.
    HaveItem row(ItemGroup group, int item) const {
        const HaveItems rows = shop_rows(app, group);
        const auto found = std::ranges::find(rows, item, &HaveItem::ItemId);
        return found == rows.end() ? HaveItem{} : *found;
    }
};

TEST_F(Shops, ABasketChangesHandsAtOnce) {
    set(app, place::gold, 1000);
    open_shop(app, Trade::buy, 0, 0);
    const HaveItem good = shop_rows(app, ItemGroup::supply).at(0);
    const int most = std::min(good.Max, 1000 / good.Price),
              held = get_have_item_num(app, good.ItemId);
    EXPECT_EQ(room_for(app, good).count, most);
    // The basket cuts an oversized wish down to what room, stock and purse allow, here the value
    // of most.
    put_into_basket(app, good, 99999);
    EXPECT_EQ(basket_price(app), std::int64_t{most} * good.Price);
    EXPECT_EQ(get(app, place::gold), 1000) << "nothing is paid before the deal";
    ASSERT_TRUE(trade_basket(app));
    EXPECT_EQ(get(app, place::gold), 1000 - most * good.Price);
    EXPECT_EQ(get_have_item_num(app, good.ItemId), held + most);
    EXPECT_TRUE(basket_is_empty(app));

    set(app, place::gold, good.Price - 1);
    // One gold less than a single piece costs must give a reason for the refusal.
    EXPECT_FALSE(room_for(app, row(ItemGroup::supply, good.ItemId)).refusal.empty());
}

TEST_F(Shops, RowsKeepTheirPlaceAmongTheGoods) {
    constexpr int kArms = 14, kSword = 70;
    open_shop(app, Trade::buy, kArms, 0);
    const std::vector<Good> goods = all_goods(app);
    int listed = 0;
    for (const ItemGroup group : {ItemGroup::weapon, ItemGroup::armour}) {
        for (const HaveItem& row : shop_rows(app, group)) {
            // ListIndex counts through the goods of the whole shop, not through the rows of one
            // group.
            EXPECT_EQ(goods.at(static_cast<std::size_t>(row.ListIndex)).item, row.ItemId);
            EXPECT_EQ(row.Max, ItemGetEmpty(app, row.ItemId));
            ++listed;
        }
    }
    // Weapons and armour together must cover the shop's goods, with none left out or listed twice.
    EXPECT_EQ(listed, static_cast<int>(goods.size()));

    const int sword = add_new_gear(app, Gear::weapon, kSword);
    set(app, place::shop_variant, 1);
    open_shop(app, Trade::sell, 0, 0);
    const HaveItem sold = row(ItemGroup::weapon, kSword);
    EXPECT_EQ(sold.SoubiIndex, sword);
    EXPECT_EQ(sold.Price, GetItemPrice(kSword) / 2);
    // Each piece of gear has a row of its own, found by its position in the bag, so at most one
    // can be sold from it.
    EXPECT_EQ(sold.Max, 1);
}

TEST_F(Shops, BuyNeitherWhatIsWornNorWhatIsLocked) {
    constexpr int kSword = 70;
    for (int i = 0; i < 3; ++i) add_new_gear(app, Gear::weapon, kSword);
    const int locked = add_new_gear(app, Gear::weapon, kSword);
    // The record is noted because it still identifies the piece after the sale, when positions in
    // the bag may have moved.
    const int record = piece_at(app, Gear::weapon, locked).record;
    set_gear_param(app, Gear::weapon, record, gear_part::lock, 1);
    const int pieces = get_have_wep_num(app);
    set(app, place::shop_variant, 1);
    open_shop(app, Trade::sell, 0, 0);
    const HaveItems rows = shop_rows(app, ItemGroup::weapon);
    // Just the three loose swords can be sold. Worn and locked pieces are listed too, but with
    // another Max.
    EXPECT_EQ(std::ranges::count(rows, 1, &HaveItem::Max), 3);
    // All rows are offered, even the barred ones, so the basket itself has to turn those away.
    for (const HaveItem& piece : rows) put_into_basket(app, piece, 1);
    const int before = get(app, place::gold);
    ASSERT_TRUE(trade_basket(app));
    EXPECT_EQ(get_have_wep_num(app), pieces - 3);
    // The price is halved for each piece before it is multiplied, so an odd price loses its half
    // three times.
    EXPECT_EQ(get(app, place::gold), before + 3 * (GetItemPrice(kSword) / 2));
    EXPECT_GE(find_in_bag(app, Gear::weapon, record), 0);
}

// Whatever one buys and sells, gold can't grow, and nothing passes its cap.
TEST_F(Shops, RandomTradesNeverMakeMoney) {
    constexpr int kTrades = 100'000, kPurse = 5'000'000;
    // The fixed seed repeats the same numbers in every run, so a failing trade can be found again.
    std::mt19937 random(7);
    const auto below = [&](int n) { return static_cast<int>(random() % static_cast<unsigned>(n)); };
    const Trade kinds[] = {Trade::buy, Trade::sell, Trade::sell, Trade::seeds,
                           Trade::sell_accessories};
    set(app, place::gold, kPurse);
    // Adds the sale value of everything in the bag to the gold, over both variants of the shop. It
    // leaves a selling shop open and the variant at 2, so the loop below sets its shop anew for
    // each trade.
    const auto worth = [&] {
        std::int64_t sum = get(app, place::gold);
        for (const int variant : {1, 2}) {
            set(app, place::shop_variant, variant);
            open_shop(app, Trade::sell, 0, 0);
            for (const ItemGroup group : shop_groups(app))
                for (const HaveItem& row : shop_rows(app, group))
                    sum += std::int64_t{row.Price} * row.Max;
        }
        return sum;
    };
    std::int64_t wealth = worth();
    for (int i = 0; i < kTrades; ++i) {
        set(app, place::shop_variant, 1 + below(2));
        set(app, place::shop_kind, below(2));
        open_shop(app, kinds[below(5)], below(GDAT::item_shop_list.size()), below(20));
        for (const ItemGroup group : shop_groups(app)) {
            const HaveItems rows = shop_rows(app, group);
            // Relies on each group that the shop names having at least one row, as a remainder by
            // zero is undefined. The amount may be 0 or more than the row allows.
            put_into_basket(app, rows[random() % rows.size()], below(120));
        }
        // Price, direction and purse are read before the deal, which empties the basket.
        const std::int64_t price = basket_price(app), before = get(app, place::gold);
        const bool sells = party_sells(app), gold = purse_of(app) == Purse::gold;
        ASSERT_TRUE(trade_basket(app));
        // Shops that take another purse than gold must leave the gold as it was.
        ASSERT_EQ(get(app, place::gold), gold ? before + (sells ? price : -price) : before);
        ASSERT_GE(get(app, place::gold), 0);
        for (int item = 0; item < kFirstWeapon; ++item)
            ASSERT_LE(item_get(app, item), kMostOfAnItem);
        if (i % 100 == 0) {
            const std::int64_t now = worth();
            ASSERT_LE(now, wealth) << "after " << i << " trades";
            // The limit sinks with the party's wealth. A later gain can't hide behind what was
            // lost in earlier trades.
            wealth = now;
        }
    }
}

TEST_F(Shops, DrawnPiecesAreThereOnce) {
    constexpr int kArms = 14;
    set(app, place::shop_kind, 1);
    set(app, place::gold, 9'000'000);
    // The stock is drawn before the shop opens, as the rows below are read from the opened shop.
    tell_of_goods(app, 1, kArms);
    open_shop(app, Trade::buy, kArms, 0);
    const auto drawn = [&] {
        HaveItems rows = shop_rows(app, ItemGroup::weapon);
        // Rows with a ShopHensu below kBagPlaces are the ordinary goods. What remains are the
        // drawn pieces.
        std::erase_if(rows, [](const HaveItem& row) { return row.ShopHensu < kBagPlaces; });
        return rows;
    };
    ASSERT_EQ(drawn().size(), 3u);
    const HaveItem piece = drawn()[0];
    // Five are asked for but one is charged, since a drawn piece exists once.
    put_into_basket(app, piece, 5);
    EXPECT_EQ(basket_price(app), piece.Price);
    ASSERT_TRUE(trade_basket(app));
    // A sold piece keeps its row and is refused there, so the other rows don't move up.
    EXPECT_EQ(room_for(app, drawn()[0]).refusal, "売り切れです。");
    // Drawing the stock again makes the first place available once more.
    tell_of_goods(app, 1, kArms);
    open_shop(app, Trade::buy, kArms, 0);
    EXPECT_EQ(room_for(app, drawn()[0]).count, 1);
}

TEST_F(Shops, WornPiecesSayWhoWearsThem) {
    set(app, place::shop_variant, 1);
    SetCharaID(app, 1, -1);  // somebody who is away keeps the weapon
    const int worn = worn_position(app, Gear::weapon, 1);
    ASSERT_GE(worn, 0);
    open_shop(app, Trade::sell, 0, 0);
    const HaveItems rows = shop_rows(app, ItemGroup::weapon);
    const auto row = std::ranges::find(rows, worn, &HaveItem::SoubiIndex);
    ASSERT_NE(row, rows.end());
    put_into_basket(app, *row, 1);
    // The basket drops a worn piece silently. The reason, with the wearer's name, comes from
    // room_for.
    EXPECT_TRUE(basket_is_empty(app));
    EXPECT_EQ(room_for(app, *row).refusal, "この武器は売却することができません。\n" +
                                               get_chr_name(app, 1) + "が身につけています。");
}

}  // namespace
}  // namespace seirinki
