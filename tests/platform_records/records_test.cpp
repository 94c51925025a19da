#include "platform/records.h"

#include <gtest/gtest.h>
#include <signal.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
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

bool is_one_save(const Bytes& bytes) {
    return bytes.size() == 29'000 && std::count(bytes.begin(), bytes.end(), bytes[0]) == 29'000;
}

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

// A save takes about a millisecond, so the kills are spread over about a thousand of them.
TEST(Records, SurviveBeingKilledDuringASave) {
    StoredGame game;
    setRecord(game.app, 2, Bytes(29'000, 1));
    setRecord(game.app, 3, Bytes(29'000, 99));
    std::mt19937 random(1);
    for (int kill_at = 0; kill_at < 100; ++kill_at) {
        const pid_t child = game.apart([&] {
            for (std::int8_t i = 0;; ++i) setRecord(game.app, 2, Bytes(29'000, i));
        });
        usleep(random() % 20'000);
        kill(child, SIGKILL);
        waitpid(child, nullptr, 0);
        ASSERT_TRUE(is_one_save(game.read(2))) << "after kill " << kill_at;
    }
    EXPECT_EQ(game.read(3), Bytes(29'000, 99));
}

TEST(Records, SurviveAFullDisk) {
    StoredGame game;
    setRecord(game.app, 2, Bytes(29'000, 1));
    const pid_t child = game.apart([&] {
        signal(SIGXFSZ, SIG_IGN);
        const rlimit room{10'000, 10'000};  // a file ends there as on a full disk
        setrlimit(RLIMIT_FSIZE, &room);
        _exit(setRecord(game.app, 2, Bytes(29'000, 2)) == -1 ? 0 : 1);
    });
    int result = -1;
    waitpid(child, &result, 0);
    EXPECT_EQ(result, 0);
    EXPECT_EQ(game.read(2), Bytes(29'000, 1));
    EXPECT_FALSE(std::filesystem::exists(game.folder / "savedata2.new"));
}
