/*
 * Checks that random numbers can be repeated from a seed. A seed fixes the numbers that follow it,
 * and the prize draws also keep their state in sys_save, so that another game can continue them.
 */
#include "common/random.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "support/test_game.h"

using namespace seirinki;

TEST(Random, SameSeedGivesSameNumbers) {
    TestGame game;
    // These words are the usual starting state of xorshift128. Its first output is 3701687786,
    // which without the top bit is 1554204138.
    set_seed(game.app, RandomStream::game, {123456789, 362436069, 521288629, 88675123});
    EXPECT_EQ(srnd(game.app), 1554204138);
}

TEST(Random, PrizeDrawSeedSurvivesARestart) {
    TestGame before, after;
    seed_random_streams(before.app, 12, 34, 567);
    // This draw moves the stream on, so the record must reflect the state after it, not the first
    // seed.
    srnd_i(before.app, RandomStream::prize_draws, 100);
    after.app.sys_save = before.app.sys_save;  // the only values that survive a restart

    EXPECT_TRUE(restore_prize_draw_seed(after.app, 1));
    for (int i = 0; i < 5; ++i)
        EXPECT_EQ(srnd_i(after.app, RandomStream::prize_draws, 1000),
                  srnd_i(before.app, RandomStream::prize_draws, 1000));
}

TEST(Random, EmptyRecordCreatesANewSeed) {
    TestGame game;
    // The first call finds no record and returns false, but leaves a new seed that the second call
    // finds.
    EXPECT_FALSE(restore_prize_draw_seed(game.app, 5));
    EXPECT_TRUE(restore_prize_draw_seed(game.app, 5));
    EXPECT_NE(srnd_i(game.app, RandomStream::prize_draws, 0), 0);
}

TEST(Random, NumbersStayInRangeAndSeedsCanBeRestored) {
    TestGame game;
    set_seed(game.app, RandomStream::game, 42);
    // Taken before the first draw, so setting it again rewinds past the dice too.
    const Seed seed = get_seed(game.app);
    const int first = srnd(game.app);
    for (int i = 0; i < 1000; ++i) {
        const int die = srnd_i(game.app, RandomStream::game, 6);
        ASSERT_TRUE(die >= 0 && die < 6);
    }
    set_seed(game.app, RandomStream::game, seed);
    EXPECT_EQ(srnd(game.app), first);
}
