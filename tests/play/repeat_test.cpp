#include <gtest/gtest.h>

#include <fstream>

#include "devtools/command_line.h"
#include "runtime/files/files.h"
#include "support/paths.h"
#include "support/temporary_folder.h"

/// With a seed and without a real clock, random numbers and times are the same in each run.
TEST(Program, SamePlayFileGivesTheSameScreenshots) {
    const TemporaryFolder folder;
    const auto play = [&](const std::string& run) {
        const std::string first = folder / (run + "1.png"), second = folder / (run + "2.png");
        const std::string file = folder / (run + ".play"), storage = folder / run;
        std::ofstream(file) << "wait 200\nshot " << first << "\ntap 568 470\nwait 60\nshot "
                            << second << "\n";
        std::string arguments[] = {"seirinki", "--headless", "--seed",    "7",
                                   "--play",   file,         "--storage", storage};
        std::vector<char*> argv;
        for (std::string& argument : arguments) argv.push_back(argument.data());
        EXPECT_EQ(seirinki::run_program(static_cast<int>(argv.size()), argv.data(),
                                        assets_folder().c_str()),
                  0);
        return std::pair(rt::read_file(first).bytes, rt::read_file(second).bytes);
    };
    const auto once = play("a"), again = play("b");
    EXPECT_FALSE(once.first.empty());
    EXPECT_NE(once.first, once.second);
    EXPECT_TRUE(once == again);
}
