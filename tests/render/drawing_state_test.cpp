/*
 * Checks state that outlives a single drawing call: the clip rectangle and its stack, the dimmed
 * colour, and the positions returned when numbers are drawn as text.
 */
#include <gtest/gtest.h>

#include "core/startup.h"
#include "render/clip.h"
#include "render/colours.h"
#include "render/numbers.h"
#include "render/text.h"
#include "support/screen.h"

using namespace seirinki;

TEST(Clip, IsLimitedToTheScreenAndRestoredInOrder) {
    RenderedGame screen;
    GameLib& app = screen.app;
    // The right edge stays at -500 + 600 = 100 and the bottom edge at 40, so moving the left and
    // top edges shortens the width to 105 and the height to 40.
    setClip(app, -500, -20, 600, 60);
    EXPECT_EQ(screen.sys.clip_x, -5);
    EXPECT_EQ(screen.sys.clip_w, 105);
    EXPECT_EQ(screen.sys.clip_y, 0);
    EXPECT_EQ(screen.sys.clip_h, 40);
    for (int i = 0; i < 11; ++i) {  // one more than the stack keeps
        setClip(app, i, 0, 100, 100);
        setClipPush(app);
    }
    // The eleventh push is dropped, so the first pop brings back 9, and a pop from the empty stack
    // leaves the clip at 0.
    for (const int kept : {9, 8, 7, 6, 5, 4, 3, 2, 1, 0, 0}) {
        setClipPop(app);
        EXPECT_EQ(screen.sys.clip_x, kept);
    }
}

TEST(Colours, DimmingKeepsTheOriginalColour) {
    TestGame game;
    setColorPer(game.app, 50);
    // Half of 0x80 is 64, half of 0x20 is 16, and the alpha is 51 / 255 = 0.2.
    setColor(game.app, 0x804020, 51);
    EXPECT_FLOAT_EQ(game.sys.req_col2.r, 64.0f / 255);
    EXPECT_FLOAT_EQ(game.sys.req_col2.b, 16.0f / 255);
    EXPECT_FLOAT_EQ(game.sys.req_col2.a, 0.2f);
    EXPECT_EQ(game.sys.shared_data.now_col, 0x804020);
}

TEST(Numbers, DrawnAsTextDontOverlap) {
    RenderedGame screen;
    GameLib& app = screen.app;
    appCanvas(app, 1);  // needed to measure a digit
    const int width = str_getWidth(app, "1");
    ASSERT_GT(width, 0);
    EXPECT_EQ(draw_kazu_str_sub(app, 1234, 0, 200, 0, 0, kPlain, -1, false), 200 - 3 * width);
    // Padded to three digits, the number stands at 200, 190 and 180, which puts the sign at 170.
    EXPECT_EQ(draw_kazu_str_sub(app, -7, 3, 200, 0, 0, kPlain, 10, false), 170)
        << "the result should be the x position of the sign";
    EXPECT_EQ(kazu_str_width_get(app, 0, 0, 0, -1), width);
}
