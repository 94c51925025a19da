#include <gmock/gmock.h>

#include "party/counters.h"
#include "party/gear.h"
#include "party/items.h"
#include "state/save_map.h"
#include "support/test_game.h"
#include "ui/data/battle_info.h"
#include "ui/data/draw_box.h"
#include "ui/data/item_lists.h"
#include "ui/data/menu_top.h"
#include "ui/data/options.h"
#include "ui/data/places.h"
#include "ui/data/quests.h"
#include "ui/data/save_list.h"
#include "ui/data/trade.h"

namespace {

using namespace seirinki;
using namespace XdGUI;
using testing::ElementsAre;

struct Bridges : testing::Test {
    TestGame game;
    GameLib& app = game.begin(3).app;
};

TEST_F(Bridges, OptionsAreStoredAndFollowed) {
    using namespace Bridge::Option;
    EXPECT_TRUE(IsHeadItem(0));
    constexpr int kReset = 3, kDifficulty = 11, kMoveMode = 18;
    set(app, place::option_music_volume, 10);
    SetSelectNum(app, kReset, 0);
    EXPECT_EQ(game.sys.spc_setting_flg, OPT_SETTING_VOL_RESET);
    EXPECT_EQ(get(app, place::option_music_volume), 10) << "not before the player has agreed";
    SetSelectNum(app, kReset, 1);
    EXPECT_EQ(get(app, place::option_music_volume), 50);

    SetSelectNum(app, kMoveMode, 3);
    EXPECT_EQ(get(app, place::last_pad_size), 1);
    EXPECT_EQ(GetSelectText(app, kMoveMode), "パッド操作(大)");

    SetSelectNum(app, kDifficulty, 2);
    EXPECT_EQ(get(app, place::difficulty), 2);
    app.title_jump = 1;
    SetSelectNum(app, kDifficulty, 1);
    EXPECT_EQ(game.sys.spc_setting_flg, OPT_SETTING_TITLE_ERR);
    EXPECT_EQ(GetSelectText(app, kDifficulty), "タイトルでは変更不可");
    app.title_jump = 0;
    EXPECT_EQ(GetSelectNum(app, kDifficulty), 2);
    set(app, place::option_difficulty, 7);
    EXPECT_EQ(GetSelectNum(app, kDifficulty), 3);
}

TEST_F(Bridges, SavesAreListedAndFailuresTold) {
    using namespace Bridge::SaveLoad;
    set(app, place::gold, 70'000);
    ASSERT_TRUE(Save(app, 2));
    const auto slots = GetListInfo(app);
    ASSERT_EQ(slots.size(), 5u);
    EXPECT_FALSE(slots[0].save_ok);
    EXPECT_TRUE(slots[2].save_ok);
    EXPECT_EQ(slots[2].gold, 70'000);
    EXPECT_EQ(slots[2].chr_list.size(), 3u);
    set(app, place::gold, 1);
    EXPECT_EQ(Load(app, 0), SlotState::empty);
    EXPECT_EQ(get(app, place::gold), 1);
    EXPECT_EQ(Load(app, 2), SlotState::saved);
    EXPECT_EQ(get(app, place::gold), 70'000);
    game.sys.mem_path = "/dev/null/";
    EXPECT_FALSE(Save(app, 2));
}

TEST_F(Bridges, ASubQuestPaysOnceAndOnlyWhatFits) {
    using namespace Bridge::Quest;
    const RewardItem reward = GetSubItem(0);
    const auto rows = GetInfo(app, true);
    EXPECT_EQ(rows[0].quest_text, "クエスト１.？？？？？？？？");
    EXPECT_TRUE(GetSubReward(app, 0).empty()) << "not cleared";
    set(app, place::quest_states[69], cleared);
    item_set(app, reward.itemId, 99);
    EXPECT_TRUE(SubQuestItemOverChk(app, 0));
    EXPECT_TRUE(GetSubReward(app, 0, true).empty());
    item_set(app, reward.itemId, 0);
    EXPECT_EQ(GetSubReward(app, 0, true).size(), 1u);
    EXPECT_EQ(item_get(app, reward.itemId), reward.num);
    EXPECT_EQ(game.sys.wk.get_item_list_cnt, 1);
    EXPECT_TRUE(GetSubReward(app, 0).empty());
}

TEST_F(Bridges, GearIsBoughtAndSoldByThePiece) {
    constexpr int kSword = 70;
    const int before = get_have_wep_num(app);
    Bridge::ShopItemBuy(app, {.ItemId = kSword, .Level = 5, .ShopHensu = -1, .BuyCount = 3});
    Bridge::ShopItemBuy(app, {.ItemId = 2, .ShopHensu = -1, .BuyCount = 4});
    EXPECT_EQ(get_have_wep_num(app), before + 3);
    HaveItems rows = GetItemList(app, EItemType::MenuWeapon, ECall::None);
    for (HaveItem& row : rows) {
        row.SoubiIndex = row.WepId();
        row.BuyCount = row.ItemId == kSword && row.WepId() < kWornFrom;
    }
    EXPECT_EQ(Bridge::GetAllBuyCount(rows), 3);
    rows.push_back({.ItemId = 2, .BuyCount = 1});
    Bridge::ShopItemSell(app, rows);
    EXPECT_EQ(get_have_wep_num(app), before);
    EXPECT_EQ(Bridge::GetAllPrice({.Price = 100, .BuyCount = 3}, 250), 0);
}

TEST_F(Bridges, ListsHaveTheirKindsAndTitles) {
    const int valuables[] = {static_cast<int>(ETabType::Valuables)};
    EXPECT_EQ(GetItemType(app, EItemView::DropDetail, valuables, 0, 0),
              EItemType::DropDetailValuables);
    EXPECT_EQ(GetItemType(app, EItemView::DropDetail, valuables, 0, 7),
              EItemType::DropDetailValuables);
    EXPECT_EQ(GetTitle(app, ECall::ShopBuyItem, EItemType::MenuArmor, false, ""), "武具屋");
    EXPECT_EQ(GetTitle(app, ECall::ShopZakkaya, EItemType::GatyaArmor, false, ""), "装備錬成");
    app.shopLV = 99;
    EXPECT_EQ(GetTitle(app, ECall::ShopZakkaya, EItemType::MenuSupplies, false, ""), "怪し屋");
    EXPECT_EQ(GetGatyaKakurituText(app, {.Amount = 1, .ListIndex = 0}),
              "『出現確率　0.901％(1/111)』");
}

TEST_F(Bridges, TheFirstCommandOfATurnCounts) {
    using namespace Bridge::Battle;
    app.BtlComSel = -1;
    SetSelectCommand(app, 3);
    SetSelectCommand(app, 0);
    EXPECT_EQ(app.BtlComSel, 2);

    app.btl_chr_max = 4;
    for (std::size_t i = 0; i < 4; ++i) {
        app.btl_act_que_tbl[i] = static_cast<std::int16_t>(i);
        app.btl_chr_hp[i] = i != 1;
    }
    EXPECT_THAT(ActQueTblData(app), ElementsAre(3, 2, 0));
    app.btl_pha = 4;
    app.btl_tag_set_tbl[0] = 3;
    app.tag_set_idx_max = 1;
    EXPECT_THAT(ActQueTblData(app), ElementsAre(2, 0, 3 + kIsTarget));
}

TEST_F(Bridges, TheMenuKnowsWhatIsNew) {
    using namespace Bridge::Menu;
    EXPECT_FALSE(IsNewNotice(app, Entry::quests));
    set(app, place::save16(129), 3);
    EXPECT_TRUE(IsNewNotice(app, Entry::quests));
    EXPECT_EQ(WarpUseLevel(app), Warp::allowed);
    set(app, place::warp_locked, 1);
    EXPECT_EQ(GetMapWorpErrMsg(app), "現在一時的に転移が出来ない状態です。");
    EXPECT_FALSE(GetNowQuestText(app)[1].empty());
}

}  // namespace
