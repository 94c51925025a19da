/*
 * Checks which gear the shops may offer at a point of the story, how their random stock is filled
 * and sold, and how levels of dropped gear depend on rarity. The story step sets the shop rank,
 * the rank decides the candidates, and a reset fills the shops with them. Stock pieces lie at
 * positions in the same gear tables as the party's pieces, so they are read with the same
 * functions.
 */
#include "party/shop_stock.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <set>

#include "data/tables/menus.h"
#include "party/gear_slots.h"
#include "party/new_gear.h"
#include "party/roster.h"
#include "party/story_points.h"
#include "state/game_lib.h"
#include "state/save_layout.h"
#include "support/test_game.h"

using namespace seirinki;
using testing::ElementsAre;

namespace {

struct ShopStock : testing::Test {
    TestGame game;
    GameLib& app = game.start_game(kCharacters).app;

    // Writes exactly the threshold into the variable that the check reads, the smallest change
    // that passes it. The kind tells whether that variable is a 16-bit value or a byte, so the
    // wrong branch would change something else.
    void reach_story_step(int gate) {
        const StoryCheck check = GDAT::storyHensuChkTbl[gate];
        set(app, check.kind == 0 ? saved::save16(check.variable) : saved::save_byte(check.variable),
            check.threshold);
    }
};

}  // namespace

TEST_F(ShopStock, OffersWhatFitsTheStory) {
    EXPECT_THAT(stock_candidates(app, GearKind::weapon), ElementsAre(66, 89, 112));
    EXPECT_THAT(stock_candidates(app, GearKind::armour), ElementsAre(197, 198, 199));
    reach_story_step(5);
    ASSERT_EQ(StoryShopRankGet(app), 4);
    // The next weapon of each series joins the first one, and a fourth series starts with 135.
    EXPECT_THAT(stock_candidates(app, GearKind::weapon),
                ElementsAre(66, 67, 89, 90, 112, 113, 135));
    EXPECT_THAT(stock_candidates(app, GearKind::armour), ElementsAre(197, 198, 199, 200));
    reach_story_step(10);
    ASSERT_EQ(StoryShopRankGet(app), 128);
    // Early weapons have dropped out by now, so a higher rank replaces candidates as well as
    // adding some.
    EXPECT_THAT(stock_candidates(app, GearKind::weapon), ElementsAre(71, 94, 117, 139, 159, 179));
    EXPECT_THAT(stock_candidates(app, GearKind::armour), ElementsAre(213, 214, 215, 216));
}

TEST_F(ShopStock, EveryShopHasThreeDifferentItems) {
    EXPECT_TRUE(shop_stock_positions(app, GearKind::weapon, 4).empty());
    for (const GearKind gear : {GearKind::weapon, GearKind::armour}) {
        shop_random_reset(app, gear);
        for (int shop = 0; shop < kStockShops; ++shop) {
            // A set ignores duplicates, so a size of 3 proves that the items differ.
            std::set<int> items;
            for (const int position : shop_stock_positions(app, gear, shop)) {
                const GearPiece piece = gear_piece_at(app, gear, position);
                items.insert(piece.item);
                const int slot = get_gear_param(app, gear, piece.data_id, gear_field::slot_kind);
                EXPECT_EQ(slot, gear == GearKind::weapon ? gear_field::slot_open
                                                         : gear_field::slot_locked);
            }
            EXPECT_EQ(items.size(), 3u) << shop;
        }
        const int bought = shop_stock_positions(app, gear, GetMapShopLvTblIdx(17))[2];
        // Sold marks belong to single positions, so the neighbouring piece of the same shop must
        // stay on sale.
        mark_stock_sold(app, gear, bought);
        EXPECT_TRUE(is_stock_sold(app, gear, bought));
        EXPECT_FALSE(is_stock_sold(app, gear, bought - 1));
        shop_random_reset(app, gear);
        // New stock has to clear the marks, or fresh pieces would appear as sold.
        EXPECT_FALSE(is_stock_sold(app, gear, bought));
    }
}

TEST_F(ShopStock, RareDropsHaveHigherLevels) {
    // Single levels are random, so only averages over 2,000 pieces are compared. They are rounded
    // down, and the averages must therefore differ as whole numbers.
    const auto average = [&](int rarity) {
        int sum = 0;
        for (int i = 0; i < 2'000; ++i) {
            const int level =
                random_gear_level(app, {.item = kFirstWeapon, .enemy_level = 60, .rarity = rarity});
            EXPECT_TRUE(level >= 0 && level <= 99);
            sum += level;
        }
        return sum / 2'000;
    };
    const int normal = average(0), rare = average(1), rarest = average(2);
    EXPECT_LT(normal, rare);
    EXPECT_LT(rare, rarest);
}
