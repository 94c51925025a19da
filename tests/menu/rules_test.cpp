#include <gtest/gtest.h>

#include "menu/shop_rows.h"
#include "party/gear.h"
#include "party/items.h"
#include "party/shop_stock.h"
#include "state/game_system.h"
#include "state/save_map.h"
#include "support/test_game.h"

using namespace seirinki;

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
