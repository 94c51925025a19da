/*
 * Plays the program twice with the same storage folder: one run changes the settings by touch, the
 * next one only reads them. Both print bytes of the system record, so the second run can show the
 * new values only if the first one stored them. run_play_file writes the steps to a file, runs the
 * program on it and returns what was printed, and the test cuts that text into blocks to compare.
 */
#include <gtest/gtest.h>

#include <fstream>
#include <sstream>
#include <string>

#include "devtools/command_line.h"
#include "support/paths.h"
#include "support/temporary_folder.h"

namespace {

/// An option with values, and the byte of the system record that holds it.
struct Option {
    const char* name;
    int byte;
};
// Each name goes unchanged into a `choose` step, and each byte into a `Y[…]` of the `print` step.
constexpr Option kOptions[]{{"クオリティ設定", 145},
                            {"エフェクトの表示", 22},
                            {"戦闘ドロップ表示", 21},
                            {"タップエフェクトの表示", 46},
                            {"戦闘カメラモード設定", 267},
                            {"難易度", 25},
                            {"戦闘演出スピード", 144},
                            {"戦闘ショートカット", 45},
                            {"戦闘の選択モード", 88},
                            {"戦闘コマンドの記憶", 64},
                            {"戦闘オート時のエフェクト", 259},
                            {"移動キーモード", 28},
                            {"文字表示速度", 6},
                            {"ミニマップの表示", 65},
                            {"ミニマップの透明度", 349},
                            {"簡易メニュー開放保持", 263},
                            {"振動機能", 3},
                            {"シェア機能", 72}};

std::string run_play_file(const TemporaryFolder& folder, const std::string& steps) {
    // The unnamed stream is closed at the end of this statement, so the steps are on disk before
    // the program opens the file.
    std::ofstream(folder / "test.play") << steps;
    std::string arguments[] = {"seirinki", "--headless", "--seed",    "7",
                               "--quest",  "2",          "--play",    folder / "test.play",
                               "--hand",   "finger",     "--storage", folder / "games"};
    // These pointers lead into the strings of `arguments`, which must stay alive and unchanged
    // until run_program returns.
    std::vector<char*> argv;
    for (std::string& argument : arguments) argv.push_back(argument.data());
    testing::internal::CaptureStdout();
    const int result =
        seirinki::run_program(static_cast<int>(argv.size()), argv.data(), assets_folder().c_str());
    // The capture ends before the check, so that a failure message reaches the real output.
    const std::string printed = testing::internal::GetCapturedStdout();
    EXPECT_EQ(result, 0) << printed;
    return printed;
}

}  // namespace

/// Changes every setting by touch, and checks that the next start of the program has the new
/// values.
TEST(Options, AreKeptAfterARestart) {
    const TemporaryFolder folder;
    // Y[2] comes first because the text "Y[2]=" marks the start of each printed block further
    // down.
    std::string values = "print Y[2] Y[26]";
    for (const Option& option : kOptions) values += " Y[" + std::to_string(option.byte) + "]";
    const std::string begin = "until phase=13 1200\nwait 150\nskip\n", end = values + "\nquit\n";
    std::string change = begin + values + "\nchoose メニュー システム=R オプション\n";
    // The first touch of another row's gauge only selects the row.
    change += "tap 902 187\nwait 40\ntap 902 230\nwait 60\ntap 902 230\nwait 40\n";
    for (const Option& option : kOptions) change += std::string("choose ") + option.name + "\n";
    const std::string changed = run_play_file(folder, change + end);
    const std::string again = run_play_file(folder, begin + end);
    // The first run prints one block before the changes and one after them. With a single block,
    // or none, both searches give the same position and the assertion stops the test.
    const std::size_t first = changed.find("Y[2]="), last = changed.rfind("Y[2]=");
    ASSERT_LT(first, last) << changed;
    EXPECT_EQ(again, changed.substr(last));
    std::istringstream before(changed.substr(first, last - first)), after(changed.substr(last));
    // Lines are paired by their order, and each pair must differ, so a setting that kept its old
    // value fails here.
    for (std::string was, is; std::getline(before, was) && std::getline(after, is);) {
        EXPECT_NE(was, is);
    }
}
