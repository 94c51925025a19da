/*
 * Checks that the stones in the player's purse stay correct across restarts, failed saves and
 * killed processes. `Player` stands for one start of the game: it sets the storage folder first
 * and then loads the purse from it, so a second `Player` on the same folder sees only what was
 * really saved. The last test lets a forked process buy without pause and compares the saved
 * number with what that process reported.
 */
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

TEST(Purse, StarStonesSurviveRestartsAndAreCapped) {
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
    // 70,000 + 50,000 would be 120,000, so the sum is cut to the limit.
    EXPECT_EQ(again.stones(), 99'999);
    kakin_dat_add(again.game.app, -99'000, true);
    // 99,999 - 99,000 = 999, read from the storage by a new player and not from memory.
    EXPECT_EQ(Player(storage.path()).stones(), 999);
}

TEST(Purse, StarStonesAreNotAddedWhenSavingFails) {
    const TemporaryFolder storage;
    Player player(storage / "a file is no folder");
    // Puts a file where the storage path expects a folder, so that saving has to fail. The player
    // was created before, when the path didn't exist yet.
    ASSERT_TRUE(std::ofstream(storage / "a file is no folder"));
    EXPECT_FALSE(kakin_dat_add(player.game.app, 100, true));
    EXPECT_EQ(player.stones(), 0);
}

TEST(Purse, DailyBagCanBeTakenOnceADayIfItCanBeSaved) {
    const TemporaryFolder storage;
    Player player(storage.path());
    GameLib& app = player.game.app;
    for (int day = 1; day < 4; ++day) {
        set(app, saved::day_count, day);
        EXPECT_TRUE(take_daily_bag(app));
        // A second bag on the same day is refused and must leave the stones as they are.
        EXPECT_FALSE(take_daily_bag(app));
        EXPECT_EQ(player.stones(), day * kStonesPerDailyBag);
    }
    set(app, saved::day_count, 4);
    ASSERT_TRUE(std::ofstream(storage / "a file is no folder"));
    player.game.sys.mem_path = (storage / "a file is no folder" / "").string();
    EXPECT_FALSE(take_daily_bag(app));
    // The failed save must not use up the day's bag, or the player would lose it.
    EXPECT_TRUE(is_daily_bag_available(app));
    EXPECT_EQ(player.stones(), 3 * kStonesPerDailyBag);
}

TEST(Purse, KilledPurchaseIsStoredOnceOrNotAtAll) {
    const TemporaryFolder storage;
    Player player(storage.path());
    const char* rounds = std::getenv("KILLS");
    for (int round = 0; round < (rounds ? std::atoi(rounds) : 15); ++round) {
        int pipe_ends[2];
        ASSERT_EQ(pipe(pipe_ends), 0);
        const pid_t buyer = fork();
        // The child keeps buying and reports each number after the purchase is saved. It leaves
        // through `_exit` or the signal, so it doesn't run the destructors of the objects it
        // shares with the parent, such as the temporary folder.
        if (buyer == 0) {
            for (;;) {
                kakin_dat_add(player.game.app, 1, true);
                const int stones = player.stones();
                if (write(pipe_ends[1], &stones, sizeof stones) != sizeof stones) _exit(1);
            }
        }
        // The parent must close its own writing end, or the loop that empties the pipe would wait
        // for ever instead of reaching the end.
        close(pipe_ends[1]);
        int last_reported = -1;
        // Waits for the first purchase.
        ASSERT_EQ(read(pipe_ends[0], &last_reported, sizeof last_reported), sizeof last_reported);
        // The delay varies between 4000 and 6999 microseconds. Round 8 waits 4176, because 3176 is
        // reduced by 3000.
        usleep(static_cast<useconds_t>(4000 + round * 397 % 3000));
        kill(buyer, SIGKILL);
        waitpid(buyer, nullptr, 0);
        for (int stones; read(pipe_ends[0], &stones, sizeof stones) == sizeof stones;)
            last_reported = stones;
        close(pipe_ends[0]);
        kakin_dat_read(player.game.app);
        ASSERT_GE(player.stones(), last_reported);
        // The kill can fall between saving and reporting. If the last report was 41, the storage
        // may hold 41 or 42, but nothing else.
        ASSERT_LE(player.stones(), last_reported + 1);
    }
}

}  // namespace
