/*
 * Checks the counters that follow play: high scores with their tiers, the timed drop boost, met
 * monsters, item uses and quest lists. Each test starts with a full party from the fixture, writes
 * saved values directly, and then reads back what the game functions make of them.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "activities/missions.h"
#include "party/equip.h"
#include "party/equipped_gear.h"
#include "party/gold_and_statistics.h"
#include "party/items.h"
#include "party/quest_lists.h"
#include "party/roster.h"
#include "state/game_lib.h"
#include "state/save_layout.h"
#include "support/test_game.h"

using namespace seirinki;
using testing::ElementsAre;

namespace {

/// The counters that the game keeps about the player.
struct Statistics : testing::Test {
    TestGame game;
    GameLib& app = game.start_game(kCharacters).app;
};

}  // namespace

// A combo is kept only if it beats the best, so 20 leaves 30 in place, and the tier follows the
// kept 30. Steps and boxes are added up and stop at their limits: 9,998 + 5 gives 9,999.
TEST_F(Statistics, HighScoresOnlyRiseAndUnlockTiers) {
    const struct {
        SavedValue counter;
        int before, data, after;
        SavedValue tier;
        int reached;
    } cases[] = {
        {saved::best_combo, 30, 20, 30, saved::combo_tier, 2},
        {saved::best_combo, 10, 20, 20, saved::combo_tier, 1},
        {saved::steps_walked, 24'999, 1, 25'000, saved::walking_tier, 2},
        {saved::steps_walked, 99'999'990, 50, 99'999'999, saved::walking_tier, 3},
        {saved::opened_box_count, 9'998, 5, 9'999, saved::boxes_tier, 3},
    };
    for (const auto& c : cases) {
        set(app, c.counter, c.before);
        set(app, c.tier, 0);
        Update_Counter(app, c.counter, c.data);
        EXPECT_EQ(get(app, c.counter), c.after);
        EXPECT_EQ(get(app, c.tier), c.reached) << c.after;
    }
}

// The boost was started at 10:59:30 of play time, so the hour runs past a change of hour. After
// 3599 seconds one second is left, and at 3600 the check fails and ends the boost.
TEST_F(Statistics, DropBoostLastsOneHourOfPlay) {
    constexpr int kUsed = 10 * 3600 + 59 * 60 + 30;
    set(app, saved::drop_boost_hours, 10);
    set(app, saved::drop_boost_minutes, 59);
    set(app, saved::drop_boost_seconds, 30);
    set(app, saved::drop_boost_on, 1);
    EXPECT_EQ(GetDropTime(app, kUsed), std::chrono::hours(1));
    EXPECT_EQ(GetDropTime(app, kUsed + 3599), std::chrono::seconds(1));
    EXPECT_FALSE(drop_item_use_time_chk(app, kUsed + 3600));
    // An effect that has ended doesn't return if the clock is set back.
    EXPECT_FALSE(drop_item_use_time_chk(app, kUsed));
    // Saving starts a new hour at the current play time.
    drop_item_use_time_save(app);
    EXPECT_TRUE(drop_item_use_time_chk(app));
}

TEST_F(Statistics, MetMonstersAreCountedOnce) {
    for (int i = 0; i < 2; ++i) mon_zukan_set(app, 290);
    EXPECT_TRUE(IsEmyZukanTouroku(app, 290));
    EXPECT_FALSE(IsEmyZukanTouroku(app, 289));
    EXPECT_EQ(get(app, saved::mission_progress[mission::monsters_35]), 1);
}

// Uses follow battles, not the number owned: two bangles, of which one is worn, count 2 after two
// battles.
TEST_F(Statistics, BattlesCountAsUsesOfEquippedItems) {
    constexpr int kBangle = 300, kKeyItem = 330;
    AddItem(app, kBangle, 2);
    item_soubi_sub(app, equip_slot::accessory1, kBangle, 4);
    BtlSoubiUseCounterAdd(app);
    BtlSoubiUseCounterAdd(app);
    EXPECT_EQ(GetItemUseCount(app, kBangle), 2);
    EXPECT_EQ(GetItemUseCount(app, kFirstWeapon), 2);
    AddItemUseCount(app, kKeyItem, 5);  // key items have no count of their own
    EXPECT_EQ(GetItemUseCount(app, kKeyItem), 0);
}

TEST_F(Statistics, QuestsAreListedAndCanBeBrowsed) {
    EXPECT_TRUE(set_quest_list(app, QuestList::sub_quests).empty());
    for (const auto& [quest, state] : {std::pair{70, int{quest_state::rewarded}},
                                       {97, quest_state::under_way},
                                       {77, quest_state::cleared},
                                       {69, quest_state::under_way}})
        set(app, saved::quest_states[quest], state);
    // The list is sorted by quest number, whatever the order in which states were set.
    const std::vector<int> quests = set_quest_list(app, QuestList::sub_quests);
    EXPECT_THAT(quests, ElementsAre(69, 70, 77, 97));
    EXPECT_EQ(get_quest_num(app, true, QuestList::sub_quests), 4);
    EXPECT_EQ(get_quest_num(app, false, QuestList::sub_quests), 1);
    // Works with indexes into the list and passes over cleared and rewarded quests. From 0 it
    // skips 70 and 77 and stops at 97, index 3; from there it wraps round to 0. Once 97 is
    // rewarded, only 69 is left, so both directions return to where they began.
    EXPECT_EQ(get_quest_no_end_num(app, quests, 0, true), 3);
    EXPECT_EQ(get_quest_no_end_num(app, quests, 3, true), 0);
    EXPECT_EQ(get_quest_no_end_num(app, quests, 0, false), 3);
    set(app, saved::quest_states[97], quest_state::rewarded);
    for (const bool forward : {true, false})
        EXPECT_EQ(get_quest_no_end_num(app, quests, 0, forward), 0);
}
