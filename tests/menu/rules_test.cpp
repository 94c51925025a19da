#include <gtest/gtest.h>

#include "input/keys.h"
#include "menu/battle_items.h"
#include "menu/shop_rows.h"
#include "party/gear.h"
#include "party/items.h"
#include "party/shop_stock.h"
#include "state/game_system.h"
#include "state/save_map.h"
#include "support/test_game.h"

using namespace seirinki;

namespace {

constexpr int kRevival = 20, kBomb = 24, kHeal = 0, kForAll = 13;

/// A battle of three members against two enemies that refuses to revive the living.
constexpr BattleItemRules kBattle{
    .IsBtlItemUseOK =
        [](GameLib& app, int item) {
            app.skl_use_err_code = item == kRevival ? 3 : 0;
            return item != kRevival;
        },
    .BtlGetItemTarget = [](GameLib&, int, int item) { return item == kForAll ? 23 : 0; },
    .BtlFastTargetSet = [](GameLib& app, int side, int) { app.Attack_Target = side; },
    .TargetAreaEfectRset = [](GameLib&, int) {},
    .living_enemies = [](const GameLib&) { return 2; },
    .BtlActChgItemTempSet = [](GameLib& app, int item) { app.use_item_num = item; },
};

struct BattleItems : testing::Test {
    BattleItems() {
        game.begin(3);
        app.battle_flg = true;
        app.btl_ply_max = 3;
        app.btl_pha = 1;
    }
    TestGame game;
    GameLib& app = game.app;
};

}  // namespace

TEST_F(BattleItems, ARefusalChangesNothing) {
    btl_use_item(app, kRevival, kBattle);
    EXPECT_EQ(app.skl_use_err_code_keep, 3);
    EXPECT_EQ(app.btl_pha, 1);
    EXPECT_EQ(app.ret_btl_pha_idx, 0);
}

TEST_F(BattleItems, TargetsAreConfirmedWhereThereIsAChoice) {
    const struct {
        int item, phase;
        bool by_key, always_choose, confirmed;
    } cases[] = {
        {kHeal, 6, false, false, true},    {kBomb, 7, false, false, true},
        {kForAll, 6, false, false, false}, {kForAll, 6, true, false, true},
        {kForAll, 6, false, true, true},
    };
    for (const auto& c : cases) {
        app.tap_key_select = false;
        app.use_item_num = -1;
        app.joyTrg = c.by_key ? kSelect : 0;
        set(app, place::option_choose_targets, c.always_choose);
        btl_use_item(app, c.item, kBattle);
        EXPECT_EQ(app.btl_pha, c.phase) << c.item;
        EXPECT_EQ(app.Attack_Target, c.phase == 7) << c.item;
        EXPECT_EQ(app.have_item_list[0], c.item);
        EXPECT_EQ(app.tap_key_select, c.confirmed) << c.item;
        EXPECT_EQ(app.use_item_num, c.confirmed ? c.item : -1);
    }
}

TEST_F(BattleItems, TheWayBackNeverOverflows) {
    for (int i = 0; i < 20; ++i) {
        app.btl_pha = 100 + i;
        btl_use_item(app, kHeal, kBattle);
    }
    EXPECT_EQ(app.ret_btl_pha_idx, 8);
    EXPECT_EQ(app.ret_btl_pha[7], 119);
}

TEST_F(BattleItems, WhatTheScreenChoseIsTakenOnce) {
    app.SelSkillItemNum = kBomb;
    menu_item_ctrl(app, kBattle);
    menu_item_ctrl(app, kBattle);
    EXPECT_EQ(app.SelSkillItemNum, -1);
    EXPECT_EQ(app.ret_btl_pha_idx, 1);
}

TEST(ShopRows, AreGreyWhenTheyCannotBeBought) {
    TestGame game;
    GameLib& app = game.begin(6).app;
    app.shop_item_list = {5, 5, 66, 200};
    app.shop_price_list = {100, -1, 100, 100};
    app.shop_all_price = 50;
    EXPECT_EQ(GetShopItemColor(app, 0, 150), 100);
    EXPECT_EQ(GetShopItemColor(app, 0, 149), 25);
    EXPECT_EQ(GetShopItemColor(app, 1, 999), 25);
    app.shop_buy_num_list[0] = 1;
    EXPECT_EQ(GetShopItemColor(app, 0, 0), 100);

    for (int i = 0; i < 93; ++i) add_new_gear(app, Gear::weapon, 66);
    EXPECT_EQ(GetShopItemColor(app, 2, 999), 100);
    app.shop_buy_all_wepon = 1;  // takes the last place in the bag
    EXPECT_EQ(GetShopItemColor(app, 2, 999), 25);
    EXPECT_EQ(GetShopItemColor(app, 3, 999), 100);

    app.shop_mode = MODE_WEP_BUY;
    app.have_item_list[3] = 153;
    EXPECT_FALSE(IsShopItemDesabled(app, 3, 999));
    mark_stock_sold(app, Gear::armour, 153);
    EXPECT_TRUE(IsShopItemDesabled(app, 3, 999));
}
