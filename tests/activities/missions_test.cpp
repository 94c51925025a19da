/*
 * Checks how missions, battle pass levels, hunts, daily cards and the roulette pay out, and that a
 * reward can't be collected twice. The fixture starts a game and sends its files to a temporary
 * folder, so that tests can claim a reward, edit the save's own flags and claim again as another
 * save would. A test driven by a table kills a game in the middle of collecting rewards. It then
 * reads the same folder with a second game and compares what was paid with what is marked as
 * received.
 */
#include <gtest/gtest.h>

#include <chrono>
#include <fstream>

#include "activities/battle_pass.h"
#include "activities/daily_bonus.h"
#include "activities/daily_quests.h"
#include "activities/mission_rewards.h"
#include "activities/missions.h"
#include "activities/purchase.h"
#include "activities/quest_book.h"
#include "activities/roulette.h"
#include "data/tables/missions.h"
#include "data/tables/monster_book.h"
#include "party/gear.h"
#include "party/inventory_lists.h"
#include "party/items.h"
#include "platform/purse.h"
#include "platform/records.h"
#include "platform/saves.h"
#include "script/variables.h"
#include "state/save_layout.h"
#include "support/killed_game.h"
#include "support/table_override.h"
#include "support/temporary_folder.h"
#include "support/test_game.h"
#include "ui/data/main_menu.h"

using namespace seirinki;

namespace {

constexpr int kWholeTabMission = 9,
              kHuntRow = 29;  ///< number of a mission; row of a hunt in the quest book

struct Missions : testing::Test {
    // Declared before the game, so it is destroyed after it and the folder outlasts the game that
    // writes there.
    TemporaryFolder folder;
    TestGame game;
    GameLib& app = game.start_game(2).app;

    Missions() { game.sys.mem_path = folder.path().string() + "/"; }
    bool has_notice() {
        using namespace XdGUI::Bridge::Menu;
        return IsNewNotice(app, Entry::missions);
    }
};

TEST_F(Missions, RewardGearIsAlreadyEnhanced) {
    const auto& all = GDAT::panelMissionData;
    // Takes the first mission in the table that pays armour, so the test doesn't depend on a fixed
    // mission number. The position in the table is the number that the mission functions expect.
    const auto armour =
        std::ranges::find_if(all, [](const PanelMission& one) { return IsArmor(one.item); });
    ASSERT_NE(armour, all.end());
    const int mission = static_cast<int>(armour - all.begin());
    const int owned = get_have_gear_num(app, GearKind::armour);
    PanelMissionCounterAdd(app, mission, armour->goal);
    EXPECT_EQ(MissionHousyuuSet(app, {mission}), RewardResult::received);
    ASSERT_EQ(get_have_gear_num(app, GearKind::armour), owned + armour->count);
    EXPECT_EQ(gear_level(app, GearKind::armour, app.getAmrSetIdx[0]), 20);
}

TEST_F(Missions, BattlePassGearIsAlreadyEnhanced) {
    // Replaces the whole pass with a single level, so level 0 is the one that pays the weapon, and
    // the 100 points set below are just enough to reach it.
    static constexpr List<PassLevel> kPaysGear{"btlPassData", {{100, kFirstWeapon + 20, 1, 0, 0}}};
    const TableOverride pass(GDAT::btlPassData, kPaysGear);
    set(app, saved::battle_pass_points, 100);
    EXPECT_EQ(BtlPassHousyuuSet(app, 0, PassTier::free), RewardResult::received);
    EXPECT_EQ(gear_level(app, GearKind::weapon, app.getWepSetIdx[0]), 20);
}

TEST_F(Missions, ProgressRewardAndNoticeStayInSync) {
    const PanelMission shopping = GDAT::panelMissionData[mission::shopping];
    EXPECT_FALSE(has_notice());
    PanelMissionCounterAdd(app, mission::shopping, 1);
    EXPECT_TRUE(has_notice());
    // While its reward is waiting the mission stands at the front of the list; once collected, it
    // has moved to index 8.
    EXPECT_EQ(TrophyListInit(app, 0).front(), mission::shopping);
    // With 99 of the item there is no room for more. The claim has to be refused without using up
    // the reward, which is why the notice must still be there afterwards.
    item_set(app, shopping.item, 99);
    EXPECT_EQ(MissionHousyuuSet(app, {mission::shopping}), RewardResult::no_room);
    EXPECT_TRUE(has_notice());
    item_set(app, shopping.item, 0);
    // The missions to claim come from the game's own list here, so this also shows that the
    // refused mission is still on it.
    EXPECT_EQ(MissionHousyuuSet(app, missions_with_reward(app)), RewardResult::received);
    EXPECT_EQ(item_get(app, shopping.item), shopping.count);
    EXPECT_FALSE(has_notice());
    // One collected mission is worth 40 pass points. A higher value would mean that the refused
    // claim had been counted too.
    EXPECT_EQ(get(app, saved::battle_pass_points), 40);
    EXPECT_EQ(TrophyListInit(app, 0)[8], mission::shopping)
        << "a finished mission should be second to last in the list";
}

TEST_F(Missions, TabRewardIsPaidOnceAcrossAllSaves) {
    // The last argument is the progress that completes the mission; it merely equals the mission's
    // number.
    PanelMissionCounterAdd(app, kWholeTabMission, 9);
    const std::string there = game.sys.mem_path, file = there + "a file is no folder";
    // An ordinary file takes the place of the folder. Paths that go through it can't be opened, so
    // storing the reward must fail.
    ASSERT_TRUE(std::ofstream(file));
    game.sys.mem_path = file + "/";
    EXPECT_EQ(MissionHousyuuSet(app, {kWholeTabMission}), RewardResult::not_stored);
    // A reward that couldn't be stored must not show up in the purse either, or the player would
    // hold stones that the files know nothing about.
    EXPECT_EQ(kakin_dat_get(app), 0);
    game.sys.mem_path = there;
    // The same claim works once the folder is back, so the failed attempt must not have marked the
    // mission as collected.
    EXPECT_EQ(MissionHousyuuSet(app, {kWholeTabMission}), RewardResult::received);
    EXPECT_EQ(kakin_dat_get(app), 25);
    set(app, saved::mission_clears[kWholeTabMission],
        0);  // another save hasn't collected the reward yet
    // Resetting the save's own mark isn't enough to get the reward offered again, because the mark
    // shared by all saves still stands.
    EXPECT_TRUE(missions_with_reward(app).empty());
}

TEST_F(Missions, BattlePassPaysEachLevelOnceAndMoreWithPremium) {
    // Starts from zero, so that the count read after the claim is exactly what the levels have
    // paid.
    item_set(app, 0, 0);
    set(app, saved::battle_pass_points, 1'050);
    // A level takes 100 points, so 1,050 points reach level 10 and leave 50 over.
    EXPECT_EQ(GetNowBtlPassLv(app), 10);
    EXPECT_EQ(BtlPassHousyuuSet(app), RewardResult::received);
    EXPECT_EQ(item_get(app, 0), 5);
    EXPECT_EQ(kakin_dat_get(app), 30);
    // One entry for each of the ten levels collected.
    EXPECT_EQ(GetHatakeItemList(app, false, received_category::all).size(), 10);
    EXPECT_FALSE(IsBtlPassMissionCleared(app));
    kakin_dat_add(app, 1000, true);
    ASSERT_TRUE(PremiumPassUnLock(app));
    // The 30 stones from the free levels and the 1,000 added make 1,030; unlocking takes 800 of
    // them and leaves 230.
    EXPECT_EQ(kakin_dat_get(app), 230);
    const int strong = item_get(app, 41);
    EXPECT_EQ(BtlPassHousyuuSet(app), RewardResult::received);
    // The second claim covers the same ten levels, but now only their premium rewards are left to
    // pay.
    EXPECT_EQ(item_get(app, 41), strong + 2);
    // As in another save. All saves share the reward of level 10, so it can't be taken again.
    set(app, saved::free_pass_rewards_taken[9], 0);
    // Levels are numbered from 0 here, so 9 is level 10.
    EXPECT_FALSE(IsClearBtlPass(app, 9, PassTier::free));
}

/// Rewards that are stored in a different record than the flag for having received them.
struct SharedRewardCase {
    const char* name;
    // How often `take` is called in one run, unless the game is killed earlier.
    int turn_count;
    void (*take)(GameLib&, int turn);
    // The number of rewards according to the marks for having received them. It must use the same
    // unit as `reward_count`, because the test compares the two directly.
    int (*received_count)(const GameLib&);
    // The number of rewards according to what the party has gained.
    int (*reward_count)(const GameLib&);
};
constexpr int kRoulettePlays = 60;
/// Counts the spins of the roulette; the game itself uses this value for something else.
constexpr SavedValue kSpinCount = saved::daily_quest_habitats[0];
constexpr SharedRewardCase kSharedRewardCases[] = {
    {"the pass", 90,
     [](GameLib& app, int turn) {
         set(app, saved::battle_pass_points, 9'000);
         // Takes the levels that pay star stones first.
         const int level = turn < 5 ? 9 + 20 * turn : turn;
         // Turns 0 to 4 take levels 9, 29, 49, 69 and 89. Later turns use their own number, so
         // these five come up a second time and must not pay again.
         BtlPassHousyuuSet(app, level, PassTier::free);
     },
     [](const GameLib& app) {
         // Adds up the stones of those shared levels that are marked as taken, which is what the
         // purse should hold.
         int stones = 0;
         for (const SharedReward& one : GDAT::btlPassShareSaveReward)
             if (IsEndBtlPass(app, one.id, PassTier::free))
                 stones += GDAT::btlPassData[one.id].count;
         return stones;
     },
     [](const GameLib& app) { return kakin_dat_get(app); }},
    {"stones for a tab", 60,
     [](GameLib& app, int) {
         set(app, saved::sys_u16(GDAT::missionShareSaveReward[0].byte), 0);
         set(app, saved::mission_progress[kWholeTabMission], 9);
         // The shared mark and the progress are reset before each claim, so the same mission pays
         // in every turn. The counters below therefore use totals that the reset leaves alone:
         // each payout adds 40 pass points and 25 stones.
         MissionHousyuuSet(app, {kWholeTabMission});
     },
     [](const GameLib& app) { return get(app, saved::battle_pass_points) / 40; },
     [](const GameLib& app) { return kakin_dat_get(app) / 25; }},
    {"hunts", 15,
     [](GameLib& app, int) {
         set(app, saved::daily_quest_habitats[0], GDAT::monsterGroupZukanIdxTbl[0]);
         set(app, saved::quest_states[kFirstDailyQuest], Quest::cleared);
         set(app, saved::daily_quests_done[0], 0);
         // With its state and its daily mark reset, the same hunt can pay 40 stones in each turn.
         // The progress of a mission that counts such claims tells how many were received.
         Quest::GetSubReward(app, kHuntRow);
     },
     [](const GameLib& app) { return get(app, saved::mission_progress[mission::sub_quests_15]); },
     [](const GameLib& app) { return kakin_dat_get(app) / 40; }},
    {"each day's cards", 15,
     [](GameLib& app, int turn) { reward_daily_bonus_chk(app, (20'000 + turn) * 86'400'000LL); },
     [](const GameLib& app) {
         // Each turn is one day later, as 86,400,000 milliseconds make 24 hours, so 20 places are
         // enough for the 15 turns. A place above zero counts as a day whose cards were received,
         // and each such day should have added two plays to the initial 60.
         std::array<std::int16_t, 20> days{};
         data_idx_load_short(app, record::roulette, days);
         return static_cast<int>(std::ranges::count_if(days, [](int day) { return day > 0; }));
     },
     [](const GameLib& app) { return (GetRouletCount(app) - kRoulettePlays) / 2; }},
    {"the roulette", 40,
     [](GameLib& app, int turn) {
         set(app, kSpinCount, turn + 1);
         // The number of the spin is set before the spin, so that it is stored along with the
         // plays that are left. After three spins there should be 57 plays and a count of 3.
         SetRouletteItem(app);
     },
     [](const GameLib& app) { return kRoulettePlays - GetRouletCount(app); },
     [](const GameLib& app) { return get(app, kSpinCount); }}};

TEST(KilledGame, StoresRewardAndReceivedFlagTogether) {
    for (const SharedRewardCase& reward_case : kSharedRewardCases) {
        int rewarded_runs = 0;
        for (int round = 0; round < kill_round_count(8); ++round) {
            SCOPED_TRACE(testing::Message() << reward_case.name << ", round " << round);
            const TemporaryFolder folder;
            // `later` stands for the game being started again: it gets the same folder and learns
            // about the rewards only from the files there.
            TestGame game, later;
            game.sys.mem_path = later.sys.mem_path = folder.path().string() + "/";
            GameLib& app = game.start_game(2).app;
            item_set(app, 0, 0);
            set(app, saved::roulette_plays, kRoulettePlays);
            const auto start = std::chrono::steady_clock::now();
            // Stores the state once before the killing starts. The load below then finds a save
            // even if the game dies before its first reward, and the time taken shows how long one
            // commit needs on this disk.
            ASSERT_TRUE(Transaction(app).commit());
            const std::chrono::microseconds once =
                duration_cast<std::chrono::microseconds>(std::chrono::steady_clock::now() - start);
            // The disk may be busier now than when `once` was measured. Let the game run longer in
            // each round until a reward has been stored.
            const int patience = rewarded_runs > 0 ? 1 : round + 1;
            // The last argument is half the measured time multiplied by the patience. If a commit
            // took 4,000 microseconds and no reward was stored before round 2, it is 2,000 * 3 =
            // 6,000.
            run_and_kill(
                round,
                [&] {
                    for (int turn = 0; turn < reward_case.turn_count; ++turn)
                        reward_case.take(app, turn);
                },
                static_cast<int>(once.count() / 2) * patience);
            // The record store, the shared system record, the purse and the automatic save are all
            // needed, because the two counters compared below draw on different ones of them.
            ASSERT_TRUE(_initRecordStore(later.app));
            ASSERT_GT(getRecord(later.app, record::system, later.app.sys_save), 0);
            kakin_dat_read(later.app);
            ASSERT_EQ(read_slot(later.app, kAutoSlot, later.app), SlotState::saved);
            // A reward without its mark could be collected again, and a mark without its reward
            // would be a loss to the player. Either one makes the two numbers differ.
            EXPECT_EQ(reward_case.reward_count(later.app), reward_case.received_count(later.app));
            // Adds 1 if this run stored anything. A run killed too early compares 0 with 0 and
            // proves nothing, so at least one has to count.
            rewarded_runs += reward_case.reward_count(later.app) > 0;
        }
        EXPECT_GT(rewarded_runs, 0)
            << reward_case.name
            << ": at least one game should have stored a reward before it was killed";
    }
}

TEST_F(Missions, StoryProgressEarnsBattlePassLevels) {
    constexpr int kQuestState = 403;  // the saved byte with the state of quest 3
    scr_flg_set(app, kQuestState, quest_state::under_way);
    EXPECT_EQ(get(app, saved::battle_pass_points), 0);
    // The second call changes nothing, as the quest is already cleared, and must not pay again.
    for (int twice = 0; twice < 2; ++twice) scr_flg_set(app, kQuestState, quest_state::cleared);
    EXPECT_EQ(GetNowBtlPassLv(app), 1);
    // Writes the states directly instead of through scr_flg_set, so the points are still missing
    // until they are made up for below.
    for (int quest = 0; quest < 30; ++quest)
        set(app, saved::quest_states[quest], quest_state::cleared);
    update_story_pass_points(app);  // as for a save from before the battle pass existed
    // One level for each of the 30 quests. Quest 3 is among them and was paid above, so it must
    // not be counted twice.
    EXPECT_EQ(GetNowBtlPassLv(app), 30);
}

TEST_F(Missions, FirstVictoryOfADayEarnsPassPoints) {
    constexpr std::int64_t kDay = 24 * 3'600'000;
    for (int day = 20'000; day < 20'003; ++day) {
        reward_daily_bonus_chk(app, day * kDay);
        // Only the first of the two victories counts: three days at 30 points make 90, where
        // counting both would make 180.
        for (int battle = 0; battle < 2; ++battle) add_daily_victory_points(app);
    }
    EXPECT_EQ(get(app, saved::battle_pass_points), 90);
    EXPECT_EQ(get(app, saved::day_count), 3);
}

TEST_F(Missions, UnsavedFirstVictoryCanBeEarnedAgain) {
    set(app, saved::first_victory_state, 0);
    // Wins a battle, optionally saves, then loads slot 0 and returns the points that have survived
    // the loading.
    const auto win_and_load = [&](bool saves) {
        add_daily_victory_points(app);
        if (saves) save_manually(app, 0);
        EXPECT_EQ(game_load(app, 0), SlotState::saved);
        return get(app, saved::battle_pass_points);
    };
    save_manually(app, 0);
    // Without saving, loading takes back the points together with the mark for the day's first
    // victory.
    EXPECT_EQ(win_and_load(false), 0);
    // The victory lost above didn't use up the day, so this one earns the 30 points again.
    EXPECT_EQ(win_and_load(true), 30);
    // The save now remembers that the day's first victory was rewarded, so another win adds
    // nothing.
    EXPECT_EQ(win_and_load(true), 30);
}

}  // namespace
