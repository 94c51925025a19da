/*
 * Checks the text helpers and the Shift-JIS decoder. The helpers are compared with literal
 * results, mostly at their edge cases. The decoder needs its table set in the game first, once
 * from the assets and once from a small table written in the test.
 */
#include "common/text.h"

#include <gtest/gtest.h>

#include <climits>
#include <fstream>
#include <sstream>

#include "common/sjis.h"
#include "support/paths.h"
#include "support/test_game.h"

using namespace seirinki;

TEST(Text, AppendsAndReplaces) {
    std::string text;
    // INT_MIN has no positive counterpart in an int, so negating it first would overflow.
    append(text, INT_MIN);
    append(text, U'星');
    append(text, "x");
    EXPECT_EQ(text, "-2147483648星x");

    text = "aaa";
    replace(text, "aa", "b");
    EXPECT_EQ(text, "ba");
    text = "a+b+c";
    // The new text contains the old one, so the search must go on behind each insertion or it
    // would never end.
    replace(text, "+", "%20+");
    EXPECT_EQ(text, "a%20+b%20+c");
}

TEST(Text, Formats) {
    EXPECT_EQ(Format("{0}{1, 2:d2}_hs.bin", {"data", "07"}), "data07_hs.bin");
    // Doubled braces give single ones, a negative width pads on the right, 星 counts as one
    // character, and the unclosed {9 is dropped.
    EXPECT_EQ(Format("{{{0,3}|{1,-3}|}}{9", {"星", "b"}), "{  星|b  |}");
    EXPECT_EQ(ZeroFill(7, 3), "007");
    EXPECT_EQ(ZeroFill(1234, 3), "1234");
    // The zeros go in front of the whole text, sign included, unlike in NumKeta.
    EXPECT_EQ(ZeroFill(-7, 4), "00-7");
    EXPECT_EQ(full_width(-12), "-１２");
    EXPECT_EQ(PeriodDelete("1.2.3"), "123");
}

TEST(Text, PadsToAWidth) {
    EXPECT_EQ(NumKeta(5, 3), "005");
    EXPECT_EQ(NumKeta(-5, 3), "-05");
    // Surplus leading digits are cut off, but a width of 0 cuts nothing.
    EXPECT_EQ(NumKeta(1234, 3), "234");
    EXPECT_EQ(NumKeta(-5, 0), "-5");
    EXPECT_EQ(StrKeta("ab", 4), "  ab");
    // With 14 the spaces go to the right, up to a width of 4.
    EXPECT_EQ(StrKeta("ab", 14), "ab  ");
    EXPECT_EQ(StrKeta("星ab", 2), "星ab");
}

TEST(Text, BakedShiftJisTableDecodesTheTitle) {
    TestGame game;
    std::ostringstream table;
    table << std::ifstream(assets_folder() + "/data/sjis.bin").rdbuf();
    sjis_tbl_set(game.app, table.str());
    // The literal is split because \xB1 would otherwise take the following A1 into its hex escape.
    const std::string_view bytes =
        "\x90\xAF\x97\xD6\x8B\x4C\x81\x60\xB1"
        "A1";
    const std::span letters(reinterpret_cast<const std::int8_t*>(bytes.data()), bytes.size());
    EXPECT_EQ(sjis_to_unicode(game.app, letters, 0, 99), "星輪記～ｱA1");
}

TEST(Text, DecodesShiftJis) {
    TestGame game;
    // Codes may have a 0x prefix, and lines may end in either style.
    sjis_tbl_set(game.app, "41\t41\r\n0x82A0\t3042\nB1\tFF71\n");
    // The bytes are signed: -0x7E is 0x82 and -0x60 is 0xA0, together あ.
    const std::int8_t bytes[] = {
        0x41,  -0x7E, -0x60, -0x4F,
        -0x7E, -0x5F, -0x7E};  // an unknown character, and the first half of another
    EXPECT_EQ(sjis_to_unicode(game.app, bytes, 0, 99), "Aあｱ");
    // A limit of 1 still takes both bytes of あ.
    EXPECT_EQ(sjis_to_unicode(game.app, bytes, 1, 1), "あ");
}
