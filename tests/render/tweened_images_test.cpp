/*
 * Moves named images towards a requested place and colour, one step per frame, and checks the
 * path, the end state and the limit on how many exist.
 */
#include "render/tweened_images.h"

#include <gtest/gtest.h>

#include "support/screen.h"

using namespace seirinki;

TEST(TweenedImages, ReachTheirTargetInTime) {
    RenderedGame screen;
    GameLib& app = screen.app;
    reqImgCtrl(app, "notice", {.pos = {0, 100}, .alp = 0}, 0.25f);
    const ImgCtrl* notice = getClassImgCtrl(app, "notice");
    ASSERT_TRUE(notice);
    EXPECT_EQ(notice->pos, Vec2(0, 100)) << "a new image should be at its place at once";

    // Asking for the same name again changes the existing entry, so the pointer from above can
    // follow it.
    reqImgCtrl(app, "notice", {.pos = {60, 100}, .rgb = 0xff0000}, 0.25f);
    float last = 0;
    for (int frame = 0; frame < 15; ++frame) {
        screen.machine.run_frame();
        execImgCtrl(app);
        EXPECT_GE(notice->pos.x, last);
        last = notice->pos.x;
        // After four of fifteen frames an even movement would have reached only 16.
        if (frame == 3) {
            EXPECT_GT(last, 30) << "the movement should be fast at first";
        }
    }
    EXPECT_EQ(notice->pos, Vec2(60, 100));
    EXPECT_EQ(notice->GetRGBA(), 0xffff0000u);
    offImgCtrl(app, "notice");
    EXPECT_FALSE(getClassImgCtrl(app, "notice"));
}

TEST(TweenedImages, SeventeenthIsIgnored) {
    RenderedGame screen;
    // The names 0 to 15 fill the sixteen places.
    for (int i = 0; i < 17; ++i) reqImgCtrl(screen.app, std::to_string(i), {}, 0);
    EXPECT_TRUE(getClassImgCtrl(screen.app, "15"));
    EXPECT_FALSE(getClassImgCtrl(screen.app, "16"));
}
