/*
 * Checks how requested character patterns advance with each update, and how many can run at once.
 */
#include "render/event_patterns.h"

#include <gtest/gtest.h>

#include <vector>

#include "support/test_game.h"

using namespace seirinki;

TEST(EventPatterns, SpinStepByStep) {
    TestGame game;
    game.app.gchr_image_num[3] = 12;
    // The last argument is the number of frames for each direction, so four directions take eight
    // updates.
    EvePtnCtrl::Request(game.app, 3, 1, 2);
    std::vector<int> turns;
    for (int frame = 0; frame < 9; ++frame) {
        EXPECT_EQ(EvePtnCtrl::GetPattern(game.app, 3)->img, 13);
        turns.push_back(game.app.trans_mode);
        EvePtnCtrl::Update(game.app);
    }
    EXPECT_EQ(turns, (std::vector{0, 0, 3, 3, 2, 2, 1, 1, 0}));
    // A request of kind 0 ends the running pattern.
    EvePtnCtrl::Request(game.app, 3, 0, 1);
    EXPECT_FALSE(EvePtnCtrl::IsActive(game.app, 3));
}

TEST(EventPatterns, AreLimitedToTen) {
    TestGame game;
    for (int chr = 0; chr < 11; ++chr) EvePtnCtrl::Request(game.app, chr, 2, 1);
    EXPECT_TRUE(EvePtnCtrl::IsActive(game.app, 9));
    EXPECT_FALSE(EvePtnCtrl::IsActive(game.app, 10));
    // Freeing one entry makes room for the character that was refused above.
    EvePtnCtrl::Free(game.app, 4);
    EvePtnCtrl::Request(game.app, 10, 1, 1);
    EXPECT_TRUE(EvePtnCtrl::IsActive(game.app, 10));
}
