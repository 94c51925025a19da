/*
 * Checks the functions that turn game state into menu texts, lists and numbers, and that write the
 * player's choices back. Each test starts its own game, sets saved cells or battle fields
 * directly, then compares what a bridge function returns or changes. Later checks in a test build
 * on the state left by earlier calls, so the order of the steps matters. The battle tests fill the
 * battle arrays by hand instead of playing.
 */
#include <gmock/gmock.h>

#include "activities/crafting_draw.h"
#include "activities/energy_pot.h"
#include "activities/quest_book.h"
#include "activities/world_map.h"
#include "battle/flow/enemies.h"
#include "battle/flow/phases.h"
#include "battle/formations.h"
#include "data/tables/activities.h"
#include "data/texts/quests.h"
#include "party/formations.h"
#include "party/gear.h"
#include "party/gold_and_statistics.h"
#include "party/items.h"
#include "party/roster.h"
#include "party/stats.h"
#include "platform/quality_and_language.h"
#include "platform/sound.h"
#include "state/save_layout.h"
#include "support/test_game.h"
#include "ui/data/battle_info.h"
#include "ui/data/char_info.h"
#include "ui/data/item_lists.h"
#include "ui/data/main_menu.h"
#include "ui/data/options.h"
#include "ui/data/save_list.h"

namespace {

using namespace seirinki;
using namespace XdGUI;
using testing::ElementsAre;

// app refers into game, so game has to be declared first. The three members started here are the
// ones that the save list counts later.
struct Bridges : testing::Test {
    TestGame game;
    GameLib& app = game.start_game(3).app;
};

TEST_F(Bridges, OptionsAreStoredAndFollowed) {
    using namespace Bridge::Option;
    EXPECT_TRUE(IsHeadItem(0));
    constexpr int kReset = 3, kDifficulty = 11, kMoveMode = 18;
    set(app, saved::option_music_volume, 10);
    // Value 0 merely raises the flag that asks for agreement, while 1 carries out the reset. The
    // 10 stored above must survive the first call.
    SetSelectNum(app, kReset, 0);
    EXPECT_EQ(game.sys.spc_setting_flg, OPT_SETTING_VOL_RESET);
    EXPECT_EQ(get(app, saved::option_music_volume), 10)
        << "the volume shouldn't be reset before the player has agreed";
    SetSelectNum(app, kReset, 1);
    EXPECT_EQ(get(app, saved::option_music_volume), kDefaultVolume);

    SetSelectNum(app, kMoveMode, 3);
    EXPECT_EQ(get(app, saved::last_pad_size), 1);
    EXPECT_EQ(GetSelectText(app, kMoveMode), "パッド操作(大)");

    SetSelectNum(app, kDifficulty, 2);
    EXPECT_EQ(get(app, saved::difficulty), 2);
    // While title_jump is set, a change is refused: the flag reports it, the row shows a message
    // instead of its value, and the 2 chosen before remains.
    app.title_jump = 1;
    SetSelectNum(app, kDifficulty, 1);
    EXPECT_EQ(game.sys.spc_setting_flg, OPT_SETTING_TITLE_ERR);
    EXPECT_EQ(GetSelectText(app, kDifficulty), "タイトルでは変更不可");
    app.title_jump = 0;
    EXPECT_EQ(GetSelectNum(app, kDifficulty), 2);
    set(app, saved::option_difficulty, 7);
    EXPECT_EQ(GetSelectNum(app, kDifficulty), 3);
}

TEST_F(Bridges, QualityOptionSetsTheQualityLevel) {
    using namespace CHK_GSYS;
    constexpr int kRow = 5;
    EXPECT_EQ(getQuality(app), unknown);
    for (const auto& [option, level] : {std::pair(2, high), {0, low}, {1, standard}}) {
        Bridge::Option::SetSelectNum(app, kRow, option);
        EXPECT_EQ(getQuality(app), level) << option;
    }
}

TEST_F(Bridges, SavesAreListedAndFailuresReported) {
    using namespace Bridge::SaveLoad;
    constexpr int kQuest = 2, kQuestAfterStory = 68;
    set(app, saved::gold, 70'000);
    set(app, saved::quest_states[kQuest], Quest::under_way);
    set(app, saved::guide_step, 7);
    ASSERT_TRUE(Save(app, 2));
    const auto slots = GetListInfo(app);
    ASSERT_EQ(slots.size(), 5u);
    EXPECT_FALSE(slots[0].save_ok);
    EXPECT_TRUE(slots[2].save_ok);
    EXPECT_EQ(slots[2].gold, 70'000);
    EXPECT_EQ(slots[2].chr_list.size(), 3u);
    // The list has to show the same goal as the menu, not the fixed text from the quest table.
    // Comparing them works because the state hasn't changed since the save.
    EXPECT_EQ(slots[2].quest_mokuteki, Bridge::Menu::GetNowQuestText(app)[1]);
    EXPECT_NE(slots[2].quest_mokuteki, QDAT::quest_setumei_tbl[kQuest].goal);
    EXPECT_TRUE(slots[0].quest_mokuteki.empty());
    set(app, saved::quest_states[kQuest], Quest::cleared);
    set(app, saved::quest_states[kQuestAfterStory], Quest::cleared);
    ASSERT_TRUE(Save(app, 1));
    EXPECT_EQ(GetListInfo(app)[1].quest_mokuteki, Bridge::Menu::GetNowQuestText(app)[1]);
    set(app, saved::gold, 1);
    app.btl_auto_flg_keep = true;
    // Gold of 1 differs from the 70,000 in slot 2, so it shows whether a load took place: the
    // empty slot must leave it alone.
    EXPECT_EQ(Load(app, 0), SlotState::empty);
    EXPECT_EQ(get(app, saved::gold), 1);
    EXPECT_EQ(Load(app, 2), SlotState::saved);
    EXPECT_EQ(get(app, saved::gold), 70'000);
    EXPECT_FALSE(app.btl_auto_flg_keep)
        << "loading another save should switch off the automatic battle mode";
    // /dev/null is a device and not a folder, so no file can be created below it.
    game.sys.mem_path = "/dev/null/";
    EXPECT_FALSE(Save(app, 2));
}

TEST_F(Bridges, SubQuestIsRewardedOnceIfThereIsRoom) {
    using namespace seirinki::Quest;
    const ItemCount reward = GetSubItem(0);
    const auto rows = GetInfo(app, true);
    EXPECT_EQ(rows[0].quest_text, "クエスト１.？？？？？？？？");
    EXPECT_NE(GetSubReward(app, 0), RewardResult::received)
        << "a quest that isn't cleared shouldn't give its reward";
    set(app, saved::quest_states[sub_quest_id(0)], cleared);
    // Being refused for lack of room must not use up the reward: the same call succeeds once the
    // count is back at 0.
    item_set(app, reward.item, kMaxItemCount);
    EXPECT_TRUE(SubQuestItemOverChk(app, 0));
    EXPECT_EQ(GetSubReward(app, 0), RewardResult::no_room);
    item_set(app, reward.item, 0);
    EXPECT_EQ(GetSubReward(app, 0), RewardResult::received);
    EXPECT_EQ(item_get(app, reward.item), reward.count);
    EXPECT_EQ(app.get_item_cnt, 1);
    EXPECT_NE(GetSubReward(app, 0), RewardResult::received);
}

TEST_F(Bridges, EnergyPotAndBattleListsContainTheirItems) {
    constexpr int kSword = 70, kPotion = 0;
    item_set(app, kPotion, 7);
    const int sword = add_new_gear(app, GearKind::weapon, kSword, std::array{4});
    SetEnaziTuboItemList(app);
    const HaveItems supplies = GetItemList(app, EItemType::ComposterSupplies);
    ASSERT_FALSE(supplies.empty());
    EXPECT_EQ(supplies[0].ItemId, kPotion);
    EXPECT_EQ(supplies[0].Amount, 7);
    const HaveItems weapons = GetItemList(app, EItemType::ComposterWep);
    EXPECT_EQ(weapons.back().SoubiIndex, sword);
    EXPECT_EQ(weapons.back().Price, GDAT::item_enazi_tubo_point_tbl[kSword] + 4);

    // These arrays run in parallel: entry i describes one drop, and -1 marks a drop without a gear
    // index. Both potions are merged into one row with the amount 2, so three drops give two rows.
    app.get_item_cnt = 3;
    app.getItem = {kPotion, kSword, kPotion};
    app.getItemCount = {1, 1, 1};
    app.getWepSetIdx = {-1, static_cast<std::int16_t>(sword), -1};
    const HaveItems drops = GetItemList(app, EItemType::BattleDropItem);
    ASSERT_EQ(drops.size(), 2u);
    EXPECT_EQ(drops[0].Amount, 2);
    EXPECT_EQ(GetItemList(app, EItemType::DropDetailWeapon).size(), 1u);
    EXPECT_TRUE(GetItemList(app, EItemType::DropDetailArmor).empty());
}

TEST_F(Bridges, GachaChanceTextIsFormatted) {
    EXPECT_EQ(GetGatyaKakurituText(app, {.Amount = 1, .ListIndex = 0}),
              "『出現確率　0.900％(1/111)』");
}

TEST_F(Bridges, TheFirstCommandOfATurnCounts) {
    using namespace Bridge::Battle;
    // -1 means that nothing has been chosen yet. Choice 3 is stored as 2, and the later choice 0
    // must not replace it.
    app.BtlComSel = -1;
    SetSelectCommand(app, 3);
    SetSelectCommand(app, 0);
    EXPECT_EQ(app.BtlComSel, 2);

    app.btl_chr_max = 4;
    // Battler 1 gets 0 HP and the others 1, so it drops out of the list. The remaining queue 0, 2,
    // 3 comes back in reverse.
    for (std::size_t i = 0; i < 4; ++i) {
        app.btl_act_que_tbl[i] = static_cast<std::int16_t>(i);
        app.btl_chr_hp[i] = i != 1;
    }
    EXPECT_THAT(ActQueTblData(app), ElementsAre(3, 2, 0));
    // During an action, a target leaves its place and goes to the end with kTargetFlag added: 3,
    // 2, 0 becomes 2, 0, 3 + kTargetFlag.
    app.btl_pha = battle_phase::action;
    app.btl_tag_set_tbl[0] = 3;
    app.tag_set_idx_max = 1;
    EXPECT_THAT(ActQueTblData(app), ElementsAre(2, 0, 3 + kTargetFlag));
}

/// Six party members in a battle without enemies.
struct Formations : Bridges {
    Formations() {
        game.start_game(6);
        app.player_max = app.btl_ply_max = 6;
        app.battle_flg = true;
        app.btl_chr_hp.fill(100);
        app.btl_chr_agl.fill(50);
        app.btl_chr_atk.fill(1000);
        app.btl_chr_hp.fill(1);
        app.btl_chr_init_tairetu = {0, 1, 2, 3, 4, 5};
    }
};

TEST_F(Formations, CanBePreviewedAndApplied) {
    using namespace Bridge::Battle;
    constexpr int kSpeedFight = 3;
    // A preview does change the battle: btl_chr_area takes the new positions at once, while the
    // type waits for BtlJinkeiEnd.
    SetJinkeiPos(app, kSpeedFight);
    EXPECT_EQ(app.btl_jinkei_type, 0) << "looking at a formation shouldn't activate it";
    for (int column = 0; column < 6; ++column) {
        EXPECT_EQ(app.btl_chr_area[column],
                  GetJinkeiChrPos(app, kSpeedFight, GetCharaID(app, column)));
    }
    // BtlJinkeiEnd needs somewhere to go on: it returns to the one phase stored in ret_btl_pha,
    // and the front of the action queue becomes the acting battler.
    app.btl_act_que_tbl[0] = 2;
    app.btl_pha = battle_phase::formation;
    app.ret_btl_pha[0] = battle_phase::command;
    app.ret_btl_pha_idx = 1;
    BtlJinkeiEnd(app, kSpeedFight);
    EXPECT_EQ(app.btl_jinkei_type, kSpeedFight);
    EXPECT_EQ(app.btl_pha, battle_phase::command);
    EXPECT_EQ(app.TurnActChrIdx, 2);
    // The exact value is 7.5, and the fraction is dropped. With an attack of 1000, even a small
    // percentage would show, so the 0 below means that attack gets no bonus.
    EXPECT_EQ(app.btl_chr_agl2[0], 7) << "the bonus should be 15 % of 50";
    EXPECT_EQ(app.btl_chr_atk2[0], 0);
    EXPECT_TRUE(app.BtlJinkeiUseTurnFlg);
    app.player_max = 5;
    JinkeiParaChangeSet(app, -1);
    EXPECT_EQ(app.btl_chr_agl2[0], 0)
        << "a formation needs six members, so the bonus should be gone";
}

TEST_F(Formations, EnemiesHaveTheirIcons) {
    // The six party members come first, so the enemies are battlers 6 and 7. btl_emy_no counts
    // from the first enemy: battler 7 uses its entry 1.
    app.btl_chr_max = 8;
    app.btl_emy_no = {kFirstSpecialEnemy, kFirstSpecialEnemy + 1};
    EXPECT_EQ(BtlActQueEmyIconGet(app, 6), 375);
    EXPECT_EQ(BtlActQueEmyIconGet(app, 7), 408)
        << "this chest contains something, so it should have its own icon";
}

TEST_F(Bridges, CockpitShowsTheStatsOfItsCharacter) {
    // Records HP, MP, SP and speed in the order in which SetParam passes them, and ignores the
    // other stats. It has no base class, so SetParam depends on the method names alone.
    struct Cockpit {
        std::vector<int> shown;
        void SetPointHP(int now, int max, bool) { shown.insert(shown.end(), {now, max}); }
        void SetPointMP(int now, int max, bool) { shown.insert(shown.end(), {now, max}); }
        void SetPointSP(int now, int max, bool) { shown.insert(shown.end(), {now, max}); }
        void CockAtkSet(int) {}
        void CockDefSet(int) {}
        void CockStrSet(int) {}
        void CockVitSet(int) {}
        void CockIntSet(int) {}
        void CockMVitSet(int) {}
        void CockSpdSet(int value) { shown.push_back(value); }
    } cockpit;
    set(app, saved::hp[1], 12);
    set(app, saved::ep[1], 3);
    set(app, saved::break_gauge[1], 5);
    const auto stat = [&](StatValue value) { return chr_para_get(app, 1, value); };
    SetParam(cockpit, GetCharInfo(app, 1));
    // EP arrives through SetPointMP and the break gauge through SetPointSP, here as 5 of 14.
    EXPECT_THAT(cockpit.shown, ElementsAre(12, stat(StatValue::max_hp), 3, stat(StatValue::max_ep),
                                           5, 14, stat(StatValue::agility)));
    app.battle_flg = true;
    // In a battle, HP is read from the battle's own array and no longer from the saved 12.
    app.btl_chr_hp_write[1] = 77;
    EXPECT_EQ(GetCharInfo(app, 1).HP, 77);
    EXPECT_EQ(GetCharName(app, -1), "名称未設定_-1");
}

TEST_F(Bridges, MenuReportsNoticesAndWarpErrors) {
    using namespace Bridge::Menu;
    EXPECT_FALSE(IsNewNotice(app, Entry::quests));
    set(app, saved::save16(129), 4);
    EXPECT_TRUE(IsNewNotice(app, Entry::quests));
    EXPECT_EQ(ChkUseMapWorp(app), WarpStatus::allowed);
    set(app, saved::warp_locked, 1);
    // warp_locked stays 1 for all three messages, so the story progress alone decides which reason
    // is given.
    EXPECT_EQ(GetMapWorpErrMsg(app), "転移機能はストーリー８まで進行すると解放されます。");
    set(app, saved::story_progress[0], 120);
    EXPECT_EQ(GetMapWorpErrMsg(app), "現在一時的に転移が出来ない状態です。");
    set(app, saved::story_progress[1], 150);
    EXPECT_EQ(GetMapWorpErrMsg(app), "タミーが消耗しているため転移できません。");
    EXPECT_FALSE(GetNowQuestText(app)[1].empty());
}

}  // namespace
