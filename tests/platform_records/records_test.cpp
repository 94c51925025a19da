#include "platform/records.h"

#include <gtest/gtest.h>
#include <signal.h>
#include <sys/mman.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <cstdlib>
#include <fstream>
#include <random>
#include <vector>

#include "support/temporary_folder.h"
#include "support/test_game.h"

using namespace seirinki;

namespace {

using Bytes = std::vector<std::int8_t>;

struct StoredGame : TestGame {
    TemporaryFolder folder;
    StoredGame() { sys.mem_path = folder.path().string() + "/"; }

    Bytes read(int record) const {
        Bytes bytes(100'000);
        bytes.resize(static_cast<std::size_t>(std::max(0, getRecord(app, record, bytes))));
        return bytes;
    }
    /// Runs `work` in a process of its own and returns its number.
    template <class Work>
    static pid_t apart(Work work) {
        const pid_t child = fork();
        if (child == 0) {
            work();
            _exit(0);
        }
        return child;
    }
};

}  // namespace

TEST(Records, KeepTheTailOfALongerOne) {
    StoredGame game;
    EXPECT_EQ(setRecord(game.app, 2, Bytes(400, 1)), 400);
    EXPECT_EQ(setRecord(game.app, 2, Bytes(356, 2)), 356);
    Bytes expected(400, 2);
    std::fill(expected.begin() + 356, expected.end(), 1);
    EXPECT_EQ(game.read(2), expected);
    EXPECT_TRUE(std::filesystem::exists(game.folder / "savedata2"));
}

TEST(Records, AnAbsentOneChangesNothing) {
    StoredGame game;
    Bytes bytes(4, 7);
    EXPECT_EQ(getRecord(game.app, 3, bytes), -1);
    EXPECT_EQ(bytes, Bytes(4, 7));

    std::array<std::int16_t, 3> numbers{1, -2, 300}, read{9, 9, 9};
    EXPECT_EQ(data_idx_load_short(game.app, 103, read), 0);
    EXPECT_EQ(read[0], 9);
    EXPECT_EQ(data_idx_save_short(game.app, 103, numbers), 6);
    EXPECT_EQ(game.read(103), (Bytes{1, 0, -2, -1, 44, 1}));
    EXPECT_EQ(data_idx_load_short(game.app, 103, read), 3);
    EXPECT_EQ(read, numbers);
}

TEST(Records, OnlyAMissingSystemRecordIsAFirstStart) {
    StoredGame game;
    EXPECT_TRUE(_initRecordStore(game.app));
    EXPECT_TRUE(game.app.gamIniFlg);

    std::filesystem::create_directory(game.folder / "savedata0");  // there, but nothing to read
    EXPECT_FALSE(_initRecordStore(game.app));
    EXPECT_FALSE(game.app.gamIniFlg);

    std::filesystem::remove(game.folder / "savedata0");
    setRecord(game.app, 0, game.app.sys_save);
    EXPECT_TRUE(_initRecordStore(game.app));
    EXPECT_FALSE(game.app.gamIniFlg);
}

/// What a process tells of its saves, up to the moment when it is killed.
struct Saves {
    std::atomic<int> begun = 0, stored = 0;
};

/// Nothing of a slot but its number, over and over.
Bytes save_number(int i) { return Bytes(29'000, static_cast<std::int8_t>(i % 100)); }

/// Saves until it is killed. With little room, every second save is too long for the disk.
void save_on_and_on(StoredGame& game, Saves& saves, bool little_room) {
    if (!freopen("/dev/null", "w", stderr)) _exit(1);  // the log would tell of every failure
    signal(SIGXFSZ, SIG_IGN);
    const rlimit room{50'000, 50'000};  // a file ends there as on a full disk
    if (little_room) setrlimit(RLIMIT_FSIZE, &room);
    for (int i = saves.stored + 1;; ++i) {
        if (little_room && setRecord(game.app, 4, Bytes(60'000, 1)) != -1) _exit(1);
        saves.begun = i;
        if (setRecord(game.app, 2, save_number(i)) != 29'000) _exit(1);
        saves.stored = i;
    }
}

TEST(Records, SurviveBeingKilledDuringManySaves) {
    const char* asked = std::getenv("SAVES");
    const int wanted = asked ? std::atoi(asked) : 50;
    void* shared =
        mmap(nullptr, sizeof(Saves), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
    ASSERT_NE(shared, MAP_FAILED);
    Saves& saves = *new (shared) Saves;
    for (const bool little_room : {false, true}) {
        StoredGame game;
        saves.begun = saves.stored = 0;
        setRecord(game.app, 2, save_number(0));
        setRecord(game.app, 3, Bytes(29'000, 99));
        std::mt19937 random(1);
        for (int kills = 0; kills < 10 || saves.stored < wanted; ++kills) {
            const pid_t child = game.apart([&] { save_on_and_on(game, saves, little_room); });
            usleep(random() % 20'000);
            kill(child, SIGKILL);
            int end = 0;
            waitpid(child, &end, 0);
            ASSERT_TRUE(WIFSIGNALED(end)) << "a save failed";

            const Bytes found = game.read(2);
            const int begun = saves.begun, stored = saves.stored;
            ASSERT_TRUE(found == save_number(stored) || found == save_number(begun)) << stored;
            saves.stored = found == save_number(begun) ? begun : stored;
        }
        EXPECT_EQ(game.read(3), Bytes(29'000, 99));
        EXPECT_EQ(game.read(4), Bytes());
    }
    munmap(shared, sizeof(Saves));
}

TEST(Records, SurviveAFullDisk) {
    StoredGame game;
    setRecord(game.app, 2, Bytes(29'000, 1));
    const pid_t child = game.apart([&] {
        signal(SIGXFSZ, SIG_IGN);
        const rlimit room{10'000, 10'000};
        setrlimit(RLIMIT_FSIZE, &room);
        _exit(setRecord(game.app, 2, Bytes(29'000, 2)) == -1 ? 0 : 1);
    });
    int result = -1;
    waitpid(child, &result, 0);
    EXPECT_EQ(result, 0);
    EXPECT_EQ(game.read(2), Bytes(29'000, 1));
    EXPECT_FALSE(std::filesystem::exists(game.folder / "savedata2.new"));
}
