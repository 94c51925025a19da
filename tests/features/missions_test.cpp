/*
 * Takes rewards for missions and for the pass, and checks that a reward and the mark that it was
 * taken change together. Some marks belong to one saved game, others to a record shared by all of
 * them, which the tests show by clearing the saved game's mark alone. Files go to a temporary
 * folder, so that writing can be made to fail and a second game can read what a killed one has
 * left.
 */
#include <gtest/gtest.h>

#include <fstream>

#include "data/tables/missions.h"
#include "features/battle_pass.h"
#include "features/mission_rewards.h"
#include "features/missions.h"
#include "features/new_day.h"
#include "features/purchase.h"
#include "features/roulette.h"
#include "party/items.h"
#include "party/lists.h"
#include "platform/purse.h"
#include "platform/records.h"
#include "platform/saves.h"
#include "state/save_map.h"
#include "support/killed_game.h"
#include "support/temporary_folder.h"
#include "support/test_game.h"
#include "ui/data/menu_top.h"

using namespace seirinki;

namespace {

struct Missions : testing::Test {
    TemporaryFolder folder;
    TestGame game;
    GameLib& app = game.begin(2).app;

    // The path needs its closing slash, because file names are appended to it directly.
    Missions() { game.sys.mem_path = folder.path().string() + "/"; }
    bool news() {
        using namespace XdGUI::Bridge::Menu;
        return IsNewNotice(app, Entry::missions);
    }
};

TEST_F(Missions, CounterRewardAndMarkMoveTogether) {
    const PanelMission shopping = GDAT::panelMissionData[mission::shopping];
    EXPECT_FALSE(news());
    PanelMissionCounterAdd(app, mission::shopping, 1);
    EXPECT_TRUE(news());
    EXPECT_EQ(TrophyListInit(app, 0).front(), mission::shopping);
    item_set(app, shopping.item, 99);
    // At 99 pieces there is no room for the reward. The mission must keep waiting, or the reward
    // would be lost.
    EXPECT_EQ(MissionHousyuuSet(app, {mission::shopping}), Received::no_room);
    EXPECT_TRUE(news());
    item_set(app, shopping.item, 0);
    EXPECT_EQ(MissionHousyuuSet(app, waiting_missions(app)), Received::taken);
    EXPECT_EQ(item_get(app, shopping.item), shopping.count);
    EXPECT_FALSE(news());
    EXPECT_EQ(get(app, place::pass_points), 150);
    EXPECT_EQ(TrophyListInit(app, 0)[8], mission::shopping) << "over: last but the tab's own";
}

TEST_F(Missions, StonesForATabArePaidOnceForAllSavedGames) {
    constexpr int kWholeTab = 9;
    PanelMissionCounterAdd(app, kWholeTab, 9);
    const std::string there = game.sys.mem_path, file = there + "a file is no folder";
    ASSERT_TRUE(std::ofstream(file));
    // A path that leads through an ordinary file can't be written to. The stones must then not be
    // paid, and the claim must still succeed once the path is good again.
    game.sys.mem_path = file + "/";
    EXPECT_EQ(MissionHousyuuSet(app, {kWholeTab}), Received::not_stored);
    EXPECT_EQ(kakin_dat_get(app), 0);
    game.sys.mem_path = there;
    EXPECT_EQ(MissionHousyuuSet(app, {kWholeTab}), Received::taken);
    EXPECT_EQ(kakin_dat_get(app), 25);
    set(app, place::mission_clears[kWholeTab], 0);  // another game
    EXPECT_TRUE(waiting_missions(app).empty());
}

TEST_F(Missions, ThePassPaysEachLevelOnceAndMoreWhoeverUnlockedIt) {
    item_set(app, 0, 0);
    set(app, place::pass_points, 1'050);
    // A level takes 100 points: 1,050 are ten levels, with 50 left over.
    EXPECT_EQ(GetNowBtlPassLv(app), 10);
    EXPECT_EQ(take_pass_rewards(app), Received::taken);
    EXPECT_EQ(item_get(app, 0), 10);
    EXPECT_EQ(GetHatakeItemList(app, false, -1).size(), 1);
    EXPECT_FALSE(IsBtlPassMissionCleared(app));
    kakin_dat_add(app, 1000, true);
    ASSERT_TRUE(PremiumPassUnLock(app));
    // Unlocking costs 800 of the 1,000 stones. It opens a second reward for each level reached, so
    // the next claim brings ten more of item 0 and not twenty.
    EXPECT_EQ(kakin_dat_get(app), 200);
    EXPECT_EQ(take_pass_rewards(app), Received::taken);
    EXPECT_EQ(item_get(app, 0), 20);
    set(app, place::pass_free_taken[9], 0);  // another game: level 10 was paid to all of them
    EXPECT_FALSE(pass_reward_waits(app, 9, Track::free));
}

TEST_F(Missions, AKilledGameHasARewardAndItsMarkOrNeither) {
    constexpr int kLevels = 90;
    for (int round = 0; round < 12; ++round) {
        item_set(app, 0, 0);
        set(app, place::pass_points, 100 * kLevels);
        for (int level = 0; level < kLevels; ++level) set(app, place::pass_free_taken[level], 0);
        // The shared marks are cleared as well. Otherwise levels paid in an earlier round would
        // count as taken in this one.
        for (const SharedReward& shared : GDAT::btlPassShareSaveReward)
            set(app, place::sys_u16(shared.byte), 0);
        // Stores the cleared state before the game is killed, so that whatever is read back
        // afterwards was taken in this round.
        ASSERT_TRUE(Purchase(app).keep());
        play_until_killed(round, [&] {
            for (int level = 0; level < kLevels; ++level)
                BtlPassHousyuuSet(app, level, Track::free);
        });

        // A fresh game on the same folder knows only what reached the disk.
        TestGame later;
        later.sys.mem_path = game.sys.mem_path;
        ASSERT_TRUE(_initRecordStore(later.app));
        ASSERT_EQ(read_slot(later.app, kAutoSlot, later.app), SlotState::saved);
        int taken = 0;
        for (int level = 0; level < kLevels; ++level)
            taken += IsEndBtlPass(later.app, level, Track::free);
        // Each free level is worth one of item 0, so the stored pieces must equal the stored
        // marks, wherever the kill fell.
        EXPECT_EQ(item_get(later.app, 0), taken);
    }
}

TEST_F(Missions, EachDaysFirstVictoryCountsForThePass) {
    constexpr std::int64_t kDay = 24 * 3'600'000;
    for (int day = 20'000; day < 20'003; ++day) {
        // The time is in milliseconds. 20,000 days make about 1.7 * 10^12, which is why kDay has
        // 64 bits.
        reward_daily_bonus_chk(app, day * kDay);
        for (int battle = 0; battle < 2; ++battle) count_victory_for_pass(app);
    }
    // Three days with two victories each give 3 * 100 points, as the second victory of a day adds
    // nothing.
    EXPECT_EQ(get(app, place::pass_points), 300);
    EXPECT_EQ(get(app, place::day_count), 3);
}

}  // namespace
