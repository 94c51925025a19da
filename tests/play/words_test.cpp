/*
 * Plays a few steps from quest 2 and checks the printed values together with the program's result.
 * run_steps joins both into one string, so a single matcher can cover the output and the way the
 * run ended.
 */
#include <gmock/gmock.h>

#include <filesystem>
#include <fstream>

#include "devtools/command_line.h"
#include "support/paths.h"
#include "support/temporary_folder.h"

using testing::AllOf;
using testing::HasSubstr;

namespace {

/// Returns what the program prints while it plays these steps from the beginning of the second
/// quest.
std::string run_steps(const std::string& steps) {
    // A new folder for each call, so no run finds the saves of another.
    const TemporaryFolder folder;
    std::ofstream(folder / "test.play") << steps;
    std::string arguments[] = {
        "seirinki",           "--headless", "--seed",        "7", "--quest", "2", "--play",
        folder / "test.play", "--storage",  folder / "games"};
    std::vector<char*> argv;
    for (std::string& argument : arguments) argv.push_back(argument.data());
    testing::internal::CaptureStdout();
    const int result =
        seirinki::run_program(static_cast<int>(argv.size()), argv.data(), assets_folder().c_str());
    // The result is returned and not checked here, because some tests expect a failure.
    return testing::internal::GetCapturedStdout() + "result " + std::to_string(result);
}

}  // namespace

TEST(PlayWords, WalkTalkReadAndSet) {
    // A bare number in `set` means an entry of S: `set 4=80` is read back as S[4]=80. S[1] is set
    // to 23 and reads 30 after the talk. The last text runs up to "result 0", so nothing else may
    // be printed in between.
    EXPECT_THAT(run_steps("go 20 13\nprint cell\nset 1=23\ntalk 村長\nprint text\nanswer 3\nskip\n"
                          "print text S[1]\nset 4=80\nset B[229]=2\nprint S[4] B[229]"),
                AllOf(HasSubstr("cell=20 13 on map 1"), HasSubstr("text=村長："),
                      HasSubstr("text=\nS[1]=30\nS[4]=80\nB[229]=2\nresult 0")));
}

TEST(PlayWords, FailIfAPersonOrAnswerIsMissing) {
    EXPECT_THAT(run_steps("talk 船長"), HasSubstr("result 1"));
    EXPECT_THAT(run_steps("answer 1"), HasSubstr("result 1"));
}
