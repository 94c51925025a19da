/*
 * Tests the thaw room by moving the game's clock through keepUtcTime, an offset in milliseconds. A
 * visit with enter_thaw_room compares the clock with the previous visit, so a change takes effect
 * at the next visit. Items pile up with time until KaitouStart hands them out, and tickets shorten
 * the wait. Turning the clock back repeatedly leads to warnings and then to a lock that ends after
 * enough saved play time.
 */
#include "activities/thaw_room.h"

#include <gtest/gtest.h>

#include "activities/daily_bonus.h"
#include "party/items.h"
#include "platform/clock.h"
#include "platform/purse.h"
#include "platform/saves.h"
#include "state/game_system.h"
#include "state/save_layout.h"
#include "support/test_game.h"

namespace seirinki {
namespace {

// Whatever happens to the clock, no gift comes twice, and players never wait longer than half a
// day.
TEST(ThawRoom, GivesSixItemsInTwelveHours) {
    constexpr int kHour = 3'600'000;
    TestGame game;
    GameLib& app = game.start_game(3).app;
    const std::int64_t start = getUtcTime(app);
    // Sets the clock to a number of hours after `start`, not after the last visit. visit_after(1)
    // following visit_after(90) therefore turns the clock back by 89 hours.
    const auto visit_after = [&](int hours) {
        app.sys->keepUtcTime += start + std::int64_t{hours} * kHour - getUtcTime(app);
        enter_thaw_room(app);
        return GetSyuusyuuItemValue(app);
    };
    EXPECT_EQ(visit_after(0), 0);
    EXPECT_TRUE(KaitouStart(app).empty());
    // One item takes two hours, so three hours give one item and a remainder.
    EXPECT_EQ(visit_after(3), 1);
    EXPECT_EQ(visit_after(90), kMaxThawedItems);
    int count = 0;
    for (const ItemCount& thing : KaitouStart(app)) count += thing.count;
    EXPECT_EQ(count, kMaxThawedItems);
    EXPECT_EQ(GetSyuusyuuItemValue(app), 0);
    EXPECT_EQ(visit_after(1), 0)
        << "the thaw room should give no items after the clock was turned back";
    EXPECT_TRUE(take_clock_warning(app).empty())
        << "a single jump of the clock shouldn't cause a warning";
    // The visit at hour 1 started the thawing anew, so twelve hours later, at hour 13, all items
    // are ready. Nobody has to wait until the clock passes hour 90 again.
    EXPECT_EQ(visit_after(13), kMaxThawedItems);
}

// Players who know the room get a ticket once a day. A ticket can't be used when it would have no
// full effect.
TEST(ThawRoom, TicketSkipsFiveHours) {
    constexpr int kHour = 3'600'000;
    // Needs 64 bits, as 20,000 days are 1,728,000,000,000 milliseconds.
    constexpr std::int64_t kDay = 24 * kHour;
    TestGame game;
    GameLib& app = game.start_game(3).app;
    reward_daily_bonus_chk(app, 20'000 * kDay);
    EXPECT_EQ(GetKasokuTicketCount(app), 0)
        << "there should be no tickets before the party has visited the thaw room";
    enter_thaw_room(app);
    EXPECT_TRUE(grant_initial_tickets(app));
    EXPECT_FALSE(grant_initial_tickets(app));
    // The second call on the same day must add nothing, hence one ticket more than the initial
    // ones.
    for (int i = 0; i < 2; ++i) reward_daily_bonus_chk(app, 20'001 * kDay);
    EXPECT_EQ(GetKasokuTicketCount(app), kInitialTickets + 1);

    EXPECT_TRUE(KasokuTicketUse(app));
    // Five hours at two hours each make two items, and 12 - 5 = 7 hours remain.
    EXPECT_EQ(GetSyuusyuuItemValue(app), 2);
    EXPECT_EQ(GetNokoriJikan(app), "07:00:00");
    app.sys->keepUtcTime += 2 * kHour;
    EXPECT_FALSE(KasokuTicketUse(app)) << "a ticket shortens the thawing by five hours, so it "
                                          "shouldn't be usable when only five hours are left";
    EXPECT_EQ(GetKasokuTicketCount(app), kInitialTickets);
    // Two hours forward and four back leave the clock two hours before the first visit.
    app.sys->keepUtcTime -= 4 * kHour;
    enter_thaw_room(app);
    EXPECT_LE(GetSyuusyuuItemValue(app), 2)
        << "the thaw room shouldn't give more items after the clock was turned back";

    // The money pays for two tickets and leaves 1. An order for three is refused as a whole, not
    // cut down to two.
    kakin_dat_set(app, 2 * kTicketPrice + 1, true);
    EXPECT_EQ(GetHimituTicketBuyMax(app), 2);
    EXPECT_FALSE(SetHimituTicket(app, 3));
    EXPECT_TRUE(SetHimituTicket(app, 2));
    EXPECT_EQ(kakin_dat_get(app), 1);
    EXPECT_EQ(GetKasokuTicketCount(app), kInitialTickets + 2);
}

TEST(ThawRoom, RepeatedClockChangesLockItForHalfAnHour) {
    constexpr int kHour = 3'600'000;
    TestGame game;
    GameLib& app = game.start_game(3).app;
    // The first visit notes the current time, so that the second one can notice that the clock
    // went back.
    const auto turn_back = [&] {
        enter_thaw_room(app);
        app.sys->keepUtcTime -= 2 * kHour;
        enter_thaw_room(app);
        return take_clock_warning(app);
    };
    // The play time of another save, which was played before this one.
    app.keepGmeTime = 100 * kHour;
    EXPECT_EQ(turn_back(), "");
    // The first jump is tolerated, the second and third bring a warning, and the fourth locks the
    // room.
    for (int i = 0; i < 2; ++i) {
        EXPECT_NE(turn_back().find("端末時間の操作が検知されました。"), std::string::npos);
        EXPECT_TRUE(take_clock_warning(app).empty()) << "the warning should appear only once";
        EXPECT_FALSE(IsHatakeInjusticeLock(app));
    }
    EXPECT_NE(turn_back().find("３０分経過するまで"), std::string::npos);
    EXPECT_TRUE(IsHatakeInjusticeLock(app));
    app.keepGmeTime = 100 * kHour;
    game_save(app, 0, kAutoSlot);
    // One second short of 1,800,000 ms of saved play time. The 100 hours in keepGmeTime don't
    // count towards the half hour.
    game_save(app, kHour / 2 - 1000, kAutoSlot);
    EXPECT_TRUE(IsHatakeInjusticeLock(app));
    game_save(app, kHour / 2, kAutoSlot);
    EXPECT_FALSE(IsHatakeInjusticeLock(app));
}

}  // namespace
}  // namespace seirinki
