/*
 * Checks the daily hunts and the board that shows requests. Hunts go from hidden to under way,
 * cleared and rewarded as monsters are met and defeated, and a new day starts them afresh. The
 * tests edit the save's own flags to act as another save that shares the same reward records. The
 * board works on its current notice: it is opened, paged through, used to take a reward and
 * closed, and it reflects quest states and which clients are present.
 */
#include "activities/quest_board.h"

#include <gtest/gtest.h>

#include "activities/daily_quests.h"
#include "activities/sub_quests.h"
#include "battle/flow/retry.h"
#include "data/tables/monster_book.h"
#include "party/gold_and_statistics.h"
#include "platform/purse.h"
#include "platform/saves.h"
#include "state/save_layout.h"
#include "support/temporary_folder.h"
#include "support/test_game.h"

using namespace seirinki;

namespace {

constexpr int kFirstHunt = 29;  ///< row of a hunt in the quest book

struct QuestBoard : testing::Test {
    TemporaryFolder folder;
    TestGame game;
    GameLib& app = game.start_game(2).app;

    QuestBoard() {
        game.sys.mem_path = folder.path().string() + "/";
        set(app, saved::story_progress[0], 20);
        set(app, saved::location, 1);
        set(app, saved::option_accept_daily, 1);
    }
    /// Meets a monster from around the first village, which unlocks the hunt for it.
    void meet_monsters() {
        // The entry is the position of the place's heading in the sorted table, and the entry
        // after it is a monster. Meeting that monster has to come before the renewal, because a
        // hunt stays hidden until the party knows a monster of its place. The last call then lets
        // the quests react to the new state.
        const int heading = GDAT::monsterGroupZukanIdxTbl[0];
        mon_zukan_set(app, GDAT::mon_zukan_narabi_tbl2[heading + 1]);
        renew_daily_quests(app);
        sub_quest_event_chk(app, true, false);
    }
    void defeat(int monsters) {
        for (int i = 0; i < monsters; ++i) count_daily_quest_defeat(app, 0);
    }
};

TEST_F(QuestBoard, HuntIsRewardedOncePerDayAcrossAllSaves) {
    EXPECT_EQ(daily_quest(app, 0).status, Quest::hidden)
        << "there should be no daily hunt before the party has met any monster";
    meet_monsters();
    EXPECT_EQ(daily_quest(app, 0).habitat, "セレナ村周辺");
    EXPECT_EQ(daily_quest(app, 1).status, Quest::hidden)
        << "there should be only one hunt while the party knows the monsters of one place";
    defeat(14);
    // The hunt asks for 15 monsters, so 14 leave one to go.
    EXPECT_EQ(daily_quest(app, 0).remaining, 1);
    EXPECT_FALSE(SubQuestClearCheck(app));
    // Two more than needed, 17 in all: the surplus must not keep the hunt from being completed.
    defeat(3);
    EXPECT_TRUE(SubQuestClearCheck(app));
    // The row in the quest book identifies the hunt here, while daily_quest takes its place among
    // the daily quests, which is 0.
    EXPECT_EQ(Quest::GetSubReward(app, kFirstHunt), RewardResult::received);
    EXPECT_EQ(kakin_dat_get(app), 40);
    EXPECT_FALSE(SubQuestClearCheck(app));
    set(app, saved::quest_states[kFirstDailyQuest],
        Quest::cleared);  // another save has done the hunt too
    // The save says the hunt is cleared and unpaid, yet the claim fails, since the mark shared by
    // all saves shows that today's reward is gone.
    EXPECT_EQ(Quest::GetSubReward(app, kFirstHunt), RewardResult::no_room);

    set(app, saved::day_count, 1);
    set(app, saved::daily_quests_done[0], 0);
    // The renewal has to follow the change of the day, or the hunt would still be the one already
    // rewarded.
    renew_daily_quests(app);
    EXPECT_EQ(Quest::GetSubReward(app, kFirstHunt), RewardResult::received)
        << "the reward that another save took yesterday should be available again today";
    set(app, saved::day_count, 2);
    set(app, saved::daily_quests_done[0], 0);
    renew_daily_quests(app);
    EXPECT_EQ(daily_quest(app, 0).status, Quest::under_way);
    // The 17 defeats of the first day are forgotten, and the count starts again at 15.
    EXPECT_EQ(daily_quest(app, 0).remaining, 15);

    // Another save has completed the hunt before this one has begun it.
    set(app, saved::daily_quests_done[0], 1);
    EXPECT_EQ(daily_quest(app, 0).status, Quest::rewarded);
    defeat(15);
    EXPECT_EQ(daily_quest(app, 0).remaining, 15)
        << "a hunt whose reward was already taken shouldn't count defeated monsters";
}

TEST_F(QuestBoard, RetryDiscardsQuestNotifications) {
    meet_monsters();
    // Stores the state before any monster is defeated. The load at the end of this test returns to
    // it.
    game_save(app, 0, kAutoSlot);
    BtlRetryInit(app);
    // A reference, so that each check reads the current number.
    const int& notification_count = game.sys.story_notify_cnt;
    defeat(15);
    EXPECT_EQ(notification_count, 1);
    BtlRetry(app);
    EXPECT_EQ(notification_count, 0)
        << "the message that the hunt is completed should be discarded when the "
           "battle begins again";
    // Completes the hunt again after the retry, so that there is a new message for the loading to
    // discard.
    defeat(15);
    ASSERT_EQ(game_load(app, kAutoSlot), SlotState::saved);
    EXPECT_EQ(notification_count, 0)
        << "the message that the hunt is completed should be discarded when another save is loaded";
}

TEST_F(QuestBoard, NoticesCanBeBrowsedAndRewardsTaken) {
    meet_monsters();
    set(app, saved::save16(1), 30);  // the village has a request as soon as the party may leave it
    use_board(app, BoardAction::open);
    const std::optional<BoardNotice> first = current_notice(app);
    ASSERT_TRUE(first);
    EXPECT_EQ(first->quest.quest_name, "おじいちゃんの落とし物");
    EXPECT_EQ(first->count, 2) << "the board should show the village's request and a hunt";
    EXPECT_TRUE(get(app, saved::choice_states[0]))
        << "the answer that takes the reward should be grey, because there is none yet";
    use_board(app, BoardAction::next_notice);
    EXPECT_EQ(current_notice(app)->position, 2);
    // Paging on from the last of the two notices leads back to the first.
    use_board(app, BoardAction::next_notice);
    EXPECT_EQ(current_notice(app)->position, 1);
    set(app, saved::quest_states[Quest::sub_quest_id(0)], Quest::cleared);
    // Opened again after the quest's state was changed, so that the notice and the greyed answer
    // are worked out anew.
    use_board(app, BoardAction::open);
    EXPECT_FALSE(get(app, saved::choice_states[0]));
    use_board(app, BoardAction::take_reward);
    // Taking the reward moves the quest from cleared to rewarded, and its notice stays on the
    // board with the answer greyed.
    EXPECT_EQ(get(app, saved::quest_states[Quest::sub_quest_id(0)]), Quest::rewarded);
    ASSERT_TRUE(current_notice(app)) << "the next notice should be shown";
    EXPECT_TRUE(get(app, saved::choice_states[0]))
        << "the answer that takes the reward should be grey, because it was already taken";
    use_board(app, BoardAction::close);
    EXPECT_FALSE(current_notice(app));
}

TEST_F(QuestBoard, NoticesOfAbsentClientsAreHidden) {
    constexpr int kGarhel = 10;
    set(app, saved::location, kGarhel);
    set(app, saved::save16(136), 5);  // the story's step at which the doll has got a heart
    // Steps 49 and 60 lie on either side of the client's absence at step 50. Both show two
    // notices, so the missing one must also come back.
    for (const int empire : {49, 50, 60}) {
        set(app, saved::story_progress[7], empire);
        use_board(app, BoardAction::open);
        ASSERT_TRUE(current_notice(app)) << "the receptionist's request should be on the board";
        EXPECT_EQ(current_notice(app)->count, empire == 50 ? 1 : 2) << empire;
    }
}

}  // namespace
