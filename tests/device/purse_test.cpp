#include "platform/purse.h"

#include <gtest/gtest.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdlib>
#include <fstream>

#include "state/game_system.h"
#include "state/save_layout.h"
#include "support/temporary_folder.h"
#include "support/test_game.h"

using namespace seirinki;

namespace {

struct Player {
    explicit Player(const std::filesystem::path& storage) {
        game.sys.mem_path = (storage / "").string();
        kakin_dat_read(game.app);
    }
    TestGame game;
    int stones() const { return kakin_dat_get(game.app); }
};

TEST(ShopCurrency, SurvivesRestartsAndKeepsItsCap) {
    const TemporaryFolder storage;
    {
        Player player(storage.path());
        EXPECT_EQ(player.stones(), 0);
        EXPECT_TRUE(kakin_dat_add(player.game.app, 70'000, true));
        // These stones are only added in memory, so they are gone after the next start.
        kakin_dat_add(player.game.app, 5, false);
    }
    Player again(storage.path());
    EXPECT_EQ(again.stones(), 70'000);
    kakin_dat_add(again.game.app, 50'000, true);
    EXPECT_EQ(again.stones(), 99'999);
    kakin_dat_add(again.game.app, -99'000, true);
    EXPECT_EQ(Player(storage.path()).stones(), 999);
}

TEST(ShopCurrency, WhatCannotBeStoredIsNotGiven) {
    const TemporaryFolder storage;
    Player player(storage / "a file is no folder");
    ASSERT_TRUE(std::ofstream(storage / "a file is no folder"));
    EXPECT_FALSE(kakin_dat_add(player.game.app, 100, true));
    EXPECT_EQ(player.stones(), 0);
}

TEST(ShopCurrency, HoldsOneBagADayAndKeepsOneThatCannotBeStored) {
    const TemporaryFolder storage;
    Player player(storage.path());
    GameLib& app = player.game.app;
    for (int day = 1; day < 4; ++day) {
        set(app, saved::day_count, day);
        EXPECT_TRUE(take_daily_bag(app));
        EXPECT_FALSE(take_daily_bag(app));
        EXPECT_EQ(player.stones(), day * kStonesPerDailyBag);
    }
    set(app, saved::day_count, 4);
    ASSERT_TRUE(std::ofstream(storage / "a file is no folder"));
    player.game.sys.mem_path = (storage / "a file is no folder" / "").string();
    EXPECT_FALSE(take_daily_bag(app));
    EXPECT_TRUE(is_daily_bag_available(app));
    EXPECT_EQ(player.stones(), 3 * kStonesPerDailyBag);
}

TEST(ShopCurrency, AKilledPurchaseIsMadeOnceOrNotAtAll) {
    const TemporaryFolder storage;
    Player player(storage.path());
    const char* rounds = std::getenv("KILLS");
    for (int round = 0; round < (rounds ? std::atoi(rounds) : 15); ++round) {
        int said[2];
        ASSERT_EQ(pipe(said), 0);
        const pid_t buyer = fork();
        if (buyer == 0) {
            for (;;) {
                kakin_dat_add(player.game.app, 1, true);
                const int stones = player.stones();
                if (write(said[1], &stones, sizeof stones) != sizeof stones) _exit(1);
            }
        }
        close(said[1]);
        int known = -1;
        // Waits for the first purchase.
        ASSERT_EQ(read(said[0], &known, sizeof known), sizeof known);
        usleep(static_cast<useconds_t>(4000 + round * 397 % 3000));
        kill(buyer, SIGKILL);
        waitpid(buyer, nullptr, 0);
        for (int stones; read(said[0], &stones, sizeof stones) == sizeof stones;) known = stones;
        close(said[0]);
        kakin_dat_read(player.game.app);
        ASSERT_GE(player.stones(), known);
        ASSERT_LE(player.stones(), known + 1);
    }
}

}  // namespace
