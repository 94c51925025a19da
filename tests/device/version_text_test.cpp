/*
 * Feeds texts with labels and numbers to `ver_text_chk` and reads the result back through
 * `get_VersionData`. The cases cover the marks, mixed line ends, full-width characters, malformed
 * numbers and more entries than there is room for.
 */
#include "platform/version_text.h"

#include <gtest/gtest.h>

#include <string>
#include <vector>

#include "state/game_system.h"
#include "support/test_game.h"

using namespace seirinki;

namespace {

std::vector<int> read_values(const GameLib& app, std::string_view label) {
    const VersionData* entry = get_VersionData(app, label);
    // A missing label gives a single -1. That can't be confused with a label without values, which
    // gives an empty list.
    if (!entry) return {-1};
    return {entry->value.begin(), entry->value.begin() + entry->value_cnt};
}

TEST(VersionText, ParsesValidLinesOnly) {
    TestGame game;
    ver_text_chk(game.app, "A=1\n[START]\nB=2\n");  // without an end mark, nothing counts
    EXPECT_EQ(read_values(game.app, "A"), (std::vector{-1}));
    ver_text_chk(game.app,
                 "BEFORE=9\r\n[START]\r\nVER＝１２，３\nA=1,,2\nM=-5\nNONE=\n=7\nno value\n"
                 "BIG=99999999999,1x,=2\n[END]\nAFTER=4,");
    // Once both marks are present, even lines before the start mark and after the end mark count.
    EXPECT_EQ(read_values(game.app, "BEFORE"), (std::vector{9}));
    EXPECT_EQ(read_values(game.app, "VER"), (std::vector{12, 3}));
    // An empty place between two commas becomes 0, while the comma at the end of the `AFTER` line
    // adds no value.
    EXPECT_EQ(read_values(game.app, "A"), (std::vector{1, 0, 2}));
    // The minus sign is dropped, so -5 is read as 5.
    EXPECT_EQ(read_values(game.app, "M"), (std::vector{5}));
    EXPECT_EQ(read_values(game.app, "NONE"), (std::vector<int>{}));
    // A number that is too large, one with a letter and one with a stray sign each become 0 but
    // keep their place.
    EXPECT_EQ(read_values(game.app, "BIG"), (std::vector{0, 0, 0}));
    EXPECT_EQ(read_values(game.app, "AFTER"), (std::vector{4}));
}

TEST(VersionText, IgnoresEntriesBeyondItsCapacity) {
    TestGame game;
    std::string text = "[START]\n";
    for (int i = 0; i < 40; ++i) {
        text += "L" + std::to_string(i) + "=";
        for (int n = 0; n < 70; ++n) text += std::to_string(n) + ",";
        text += "\n";
    }
    ver_text_chk(game.app, text + "[END]");
    // Of the 70 values, 16 are kept. `L29` is the thirtieth entry and the last one stored.
    EXPECT_EQ(read_values(game.app, "L29").size(), 16u);
    EXPECT_EQ(read_values(game.app, "L30"), (std::vector{-1}));
}

}  // namespace
