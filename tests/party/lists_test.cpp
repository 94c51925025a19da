/*
 * Checks how rows for weapons, armour, shop goods and harvested things are built from the game
 * state, plus some short menu texts. The fixture starts a game with six characters, and the tests
 * write gear, goods or harvest counters into the shared state before they ask for a list. The same
 * item can occur in several rows, so positions and indexes are compared as well as items.
 */
#include "party/lists.h"

#include <gtest/gtest.h>

#include <set>

#include "party/equip.h"
#include "party/gear.h"
#include "party/items.h"
#include "party/texts.h"
#include "platform/cockpit.h"
#include "state/game_system.h"
#include "support/test_game.h"

using namespace seirinki;

struct ListsTest : testing::Test {
    TestGame game;
    GameLib& app = game.begin(6).app;

    // Fills six parallel columns, one value of each good per column. The count is overwritten but
    // the columns are appended to, so a second call in one test would leave more rows than the
    // count says.
    void offer(std::initializer_list<std::array<int, 6>> goods) {
        Wk& wk = game.sys.wk;
        wk.get_item_list_cnt = static_cast<int>(goods.size());
        std::vector<int>* columns[] = {
            &wk.get_item_list,     &wk.get_item_list_num,       &wk.get_item_list_price,
            &wk.get_item_list_add, &wk.get_item_list_soubi_idx, &wk.get_item_list_shop_hensu_idx};
        for (const auto& good : goods)
            for (std::size_t i = 0; i < good.size(); ++i) columns[i]->push_back(good[i]);
    }
};

TEST_F(ListsTest, EveryPieceStandsOnceInTheListOfAll) {
    for (int i = 0; i < 94; ++i) add_new_gear(app, Gear::weapon, 66 + i);
    const HaveItems rows = GetItemWepList(app, ListMode::held);
    std::set<int> positions;
    for (const HaveItem& row : rows) EXPECT_TRUE(positions.insert(row.WepId()).second);
    // The 94 new weapons and the six worn ones make 100 rows.
    EXPECT_EQ(rows.size(), 100u);
    EXPECT_EQ(rows[5].WepId(), kWornFrom + 5);
}

TEST_F(ListsTest, WhatIsWornComesFirstAndTheTwoVestsNeverMeet) {
    add_new_gear(app, Gear::armour, 255);
    const int vest = add_new_gear(app, Gear::armour, 254);
    EXPECT_EQ(GetEquipArmList(app, 1).front().ItemIndex, 9999);
    // One worn piece and the two new vests.
    EXPECT_EQ(GetEquipArmList(app, 1).size(), 3u);
    item_soubi_sub(app, 1, packed_gear(254, piece_at(app, Gear::armour, vest).record), 0);
    for (const HaveItem& row : GetEquipArmList(app, 1)) EXPECT_NE(row.ItemId, 255);
}

TEST_F(ListsTest, LockedPiecesAreNoMaterial) {
    const int position = add_new_gear(app, Gear::armour, 200);
    EXPECT_EQ(GetKyoukaArmList(app).size(), 1u);
    set_amr_param(app, piece_at(app, Gear::armour, position).record, gear_part::lock, 1);
    EXPECT_TRUE(GetKyoukaArmList(app).empty());
}

TEST_F(ListsTest, GoodsKeepTheirRowInTheWorkArea) {
    // An armour, a weapon and a usable item, so the weapon is row 1 here although it is the first
    // entry of the filtered list.
    offer({{200, 1, 75, 0, 3, -1}, {70, 1, 75, 4, 5, -1}, {2, 4, 90, 0, 0, -1}});
    const HaveItems bought = GetItemWepList(app, ListMode::buy),
                    sold = GetItemWepList(app, ListMode::sell);
    ASSERT_EQ(bought.size(), 1u);
    EXPECT_EQ(bought[0].ListIndex, 1);
    EXPECT_EQ(bought[0].Max, 94);
    ASSERT_EQ(sold.size(), 1u);
    // Half of 75, rounded down.
    EXPECT_EQ(sold[0].Price, 37);
    EXPECT_EQ(sold[0].WepId(), 5);
    EXPECT_EQ(GetItemUseList(app, ListMode::buy).size(), 3u);
    EXPECT_TRUE(GetItemWepList(app, ListMode::monster_reward).empty());
}

TEST_F(ListsTest, AHarvestCountsThingsTogether) {
    app.get_item_cnt = 3;
    app.getItem = {5, 70, 5};
    app.getItemCount = {2, 1, 3};
    // Weapon 70 therefore drops out, and both entries of item 5 merge into one row: 2 + 3 = 5.
    app.getWepSetIdx[1] = -1;  // there was no room for it
    EXPECT_EQ(GetHatakeItemList(app, true, -1).size(), 1u);
    EXPECT_EQ(GetHatakeItemList(app, true, 0)[0].Amount, 5);
}

TEST_F(ListsTest, Texts) {
    EXPECT_EQ(GetItemPriceText(0), "価格：５０ＧＯＬＤ");
    EXPECT_EQ(GetItemPriceText(321), "");
    EXPECT_EQ(GetItemUseCountText(app, 59), "");
    EXPECT_EQ(GetItemUseCountText(app, 0), "使用回数：０回");
    EXPECT_EQ(GetSPSkillLevelTextChr(133, 1), "習得SP1スキルレベル：６");
    EXPECT_EQ(GetSkillUseCountText(app, 0, 0, false), "0回");
}

TEST_F(ListsTest, ARunningNumberFindsItsOption) {
    // Number 5 passes the groups of 2 and 3 options and lands on option 0 of group 2, whose start
    // 110 lies 9 above 101.
    selOpt_selOptNum_set(app, 5, 101, std::array{2, 3, 4}, std::array{101, 105, 110});
    EXPECT_EQ(app.selOptIdx, 2);
    EXPECT_EQ(app.selOptNum, 0);
    EXPECT_EQ(app.selOpt, 9);
}
