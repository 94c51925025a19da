/*
 * Runs the whole program several times in one process to check that a run can be repeated. The
 * same play file must give the same picture bytes twice, and a recorded tape must play back
 * without touching the player's saves. run_game puts the shared options, among them the fixed
 * seed, in front of those of each test.
 */
#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <string>
#include <vector>

#include "devtools/command_line.h"
#include "runtime/files/files.h"
#include "support/paths.h"
#include "support/temporary_folder.h"

namespace {

int run_game(std::vector<std::string> arguments) {
    // The insertion may move the strings, so it has to come before their addresses are collected.
    arguments.insert(arguments.begin(), {"seirinki", "--headless", "--seed", "7"});
    std::vector<char*> argv;
    for (std::string& argument : arguments) argv.push_back(argument.data());
    return seirinki::run_program(static_cast<int>(argv.size()), argv.data(),
                                 assets_folder().c_str());
}

}  // namespace

/// With a seed and without a real clock, random numbers and times are the same in each run.
TEST(Program, SamePlayFileGivesTheSameScreenshots) {
    const TemporaryFolder folder;
    const auto play = [&](const std::string& run) {
        const std::string first = folder / (run + "1.png"), second = folder / (run + "2.png");
        // Each run has its own storage, so the second can't pick up anything that the first one
        // saved.
        const std::string file = folder / (run + ".play"), storage = folder / run;
        std::ofstream(file) << "wait 200\nshot " << first << "\ntap 568 470\nwait 60\nshot "
                            << second << "\n";
        EXPECT_EQ(run_game({"--play", file, "--storage", storage}), 0);
        return std::pair(rt::read_file(first).bytes, rt::read_file(second).bytes);
    };
    const auto once = play("a"), again = play("b");
    // Two empty files would be equal as well. The next check shows that the picture changes within
    // a run, so the comparison covers more than a still image.
    EXPECT_FALSE(once.first.empty());
    EXPECT_NE(once.first, once.second);
    EXPECT_TRUE(once == again);
}

/// The recorded input ends the game on the title, so the replay ends as well.
TEST(Program, ReplayDoesNotUseThePlayersSaves) {
    const TemporaryFolder folder;
    const std::string file = folder / "quit.play", tape = folder / "tape";
    std::ofstream(file) << "until phase=7 1200\nwait 40\nkey escape\nuntil quit_dialog=3 20\n"
                           "wait 10\ntap 678 345\n";
    EXPECT_EQ(run_game({"--play", file, "--record", tape, "--storage", folder / "recorded"}), 0);
    // The replay gets no `--storage`, so this variable decides where its data goes. It is removed
    // afterwards because later tests share the process.
    setenv("XDG_DATA_HOME", folder.path().c_str(), 1);
    EXPECT_EQ(run_game({"--replay", tape}), 0);
    unsetenv("XDG_DATA_HOME");
    // This folder shows that the replay did write below XDG_DATA_HOME. Without it, the next check
    // would also pass if the data had gone elsewhere.
    EXPECT_TRUE(std::filesystem::exists(folder / "seirinki-trial"));
    EXPECT_FALSE(std::filesystem::exists(folder / "seirinki"));
}
