#include "features/thaw_room.h"

#include <gtest/gtest.h>

#include "party/items.h"
#include "platform/clock.h"
#include "state/game_system.h"
#include "state/save_map.h"
#include "support/test_game.h"

namespace seirinki {
namespace {

// Whatever the clock does: no gift twice, and nobody waits longer than half a day.
TEST(ThawRoom, GivesSixThingsInHalfADay) {
    constexpr int kHour = 3'600'000;
    TestGame game;
    GameLib& app = game.begin(3).app;
    const std::int64_t start = getUtcTime(app);
    const auto visit_after = [&](int hours) {
        app.sys->keepUtcTime += start + std::int64_t{hours} * kHour - getUtcTime(app);
        enter_thaw_room(app);
        return GetSyuusyuuItemValue(app);
    };
    EXPECT_EQ(visit_after(0), 0);
    EXPECT_TRUE(KaitouStart(app).empty());
    EXPECT_EQ(visit_after(3), 1);
    EXPECT_EQ(visit_after(90), kMostThawed);
    int count = 0;
    for (const ItemCount& thing : KaitouStart(app)) count += thing.count;
    EXPECT_EQ(count, kMostThawed);
    EXPECT_EQ(GetSyuusyuuItemValue(app), 0);
    EXPECT_EQ(visit_after(1), 0) << "the clock went back";
    EXPECT_FALSE(take_clock_warning(app).empty());
    EXPECT_TRUE(take_clock_warning(app).empty());
    EXPECT_EQ(visit_after(13), kMostThawed);
}

}  // namespace
}  // namespace seirinki
