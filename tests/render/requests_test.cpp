/*
 * Follows drawing requests from the call that records them to the pixels of the finished frame.
 * Requests gather in the current layer, a flush closes it and moves on, and rendering paints the
 * layers in order before an empty frame begins. Most cases draw plain squares and look at single
 * pixels, while others read the layer counters or the error log. The last ones deal with the shape
 * of the window and the choice of shadows.
 */
#include "render/requests.h"

#include <gtest/gtest.h>

#include "render/clip.h"
#include "render/colours.h"
#include "render/images.h"
#include "render/model_layers.h"
#include "render/shapes.h"
#include "render/sprites.h"
#include "render/text.h"
#include "render/textures.h"
#include "runtime/texture.h"
#include "support/screen.h"

using namespace seirinki;
using rt::Rgba8;

namespace {

constexpr Rgba8 kRed{255, 0, 0, 255}, kGreen{0, 255, 0, 255}, kBlue{0, 0, 255, 255},
    kBlack{0, 0, 0, 255}, kWhite{255, 255, 255, 255};

struct DrawRequests : testing::Test, RenderedGame {
    // Adds full alpha, so callers pass the colour alone and covered pixels keep no trace of what
    // lies below.
    void fill_square(int x, int y, int size, std::uint32_t rgb) {
        fillRectRGB(app, x, y, size, size, 0xff000000u | rgb);
    }
};

}  // namespace

TEST_F(DrawRequests, LaterOnesCoverEarlierOnes) {
    // The order holds even if a picture lies between two shapes that could be painted in one go.
    set_texture(app, 7, std::make_shared<rt::Texture>(rt::Image(8, 8, kGreen)));
    fill_square(0, 0, 30, 0xff0000);
    SprReqSub(app, 7, 10, 10, kWholePicture, {.zoom = Vec2(400)});
    fill_square(20, 20, 30, 0x0000ff);
    // The enlarged picture covers 10 to 42 and the blue square starts at 20, so the three points
    // each lie where a different request is on top.
    const rt::Image seen = render_frame();
    EXPECT_EQ(seen.at(5, 5), kRed);
    EXPECT_EQ(seen.at(15, 15), kGreen);
    EXPECT_EQ(seen.at(25, 25), kBlue);
}

TEST_F(DrawRequests, FlushSwitchesToTheNextLayer) {
    // Sets the starting layer by hand and returns the one that is current after the flush.
    const auto flush = [&](bool forced, int add, int from) {
        sys.cam_layer = from;
        req_flush(app, forced, add);
        return sys.cam_layer;
    };
    EXPECT_EQ(flush(false, 0, 1), 1)
        << "without requests, the flush shouldn't go on to the next layer";
    EXPECT_EQ(flush(true, 0, 1), 2);
    // A flush goes on by one layer plus the extra number: 5 + 1 + 1 = 7. From 10 the sum would be
    // 12, which is limited to 11.
    EXPECT_EQ(flush(true, 1, 5), 7);
    EXPECT_EQ(flush(true, 1, 10), 11) << "the flush should go on to layer 11 without skipping a "
                                         "layer, because 11 is the last one";
    req_init(app);
    req_end(app, false);
    EXPECT_EQ(sys.end_cam_layer, 1);
}

TEST_F(DrawRequests, LayersCoverEachOtherInTheirOrder) {
    fill_square(0, 0, 30, 0xff0000);
    req_flush(app, false, 0);
    g2d_req_init(app, 1, -1);
    fill_square(10, 10, 30, 0x00ff00);
    req_flush(app, false, 0);
    g2d_req_init(app, 2, -1);  // enlarged by 2 from the middle of the screen
    fill_square(568, 320, 10, 0x0000ff);
    const rt::Image seen = render_frame();
    EXPECT_EQ(seen.at(5, 5), kRed);
    EXPECT_EQ(seen.at(15, 15), kGreen);
    // The square of 10 pixels becomes 20 pixels wide, so a point 18 pixels from the middle is blue
    // only if the layer was enlarged.
    EXPECT_EQ(seen.at(568 + 18, 320 + 18), kBlue);
    EXPECT_EQ(render_frame().at(15, 15), kBlack)
        << "the next pass should begin with an empty picture";
}

TEST_F(DrawRequests, ErrorsAreLoggedOnce) {
    const auto draw = [&] {
        // This is 5000 more than a layer takes. The squares repeat after 1000, so the accepted
        // ones already cover the strip up to x 1009, and the pixel at 999 is red even though the
        // rest is dropped.
        for (int i = 0; i < 30000; ++i) fill_square(i % 1000, 0, 10, 0xff0000);
        EXPECT_EQ(image_set_png(app, "set_998", 8), -1);
        SprReqSub(app, 8, 0, 0, kWholePicture);
        setColor(app, 0xffffff);
        drawString(app, "\U0001f980■\U0001f980", 200, 200);  // two crabs (in no font) and a square
        // Fifteen flushes are more than there are layers. The later squares share layer 11 and
        // must still be visible.
        for (int i = 0; i < 15; ++i) {
            fill_square(i * 10, 100, 10, 0x00ff00);
            req_flush(app, false, 0);
            g2d_req_init(app, sys.layer_zoom[sys.cam_layer], -1);
        }
        EXPECT_EQ(sys.cam_layer, 11);
        return render_frame();
    };
    testing::internal::CaptureStderr();
    // The same mistakes are made in two frames, yet the log below holds one line for each.
    draw();
    const rt::Image seen = draw();
    EXPECT_EQ(testing::internal::GetCapturedStderr(),
              "missing file: pictures/set_998.png\n"
              "drawing: no font has the character U+1F980\n"
              "drawing: a layer has more than 25000 requests\n"
              "drawing: there is no layer 12, so its pictures are drawn on layer 11\n");
    EXPECT_EQ(seen.at(999, 5), kRed);
    EXPECT_EQ(seen.at(210, 210), kWhite);
    for (int i = 0; i < 15; ++i) EXPECT_EQ(seen.at(i * 10 + 5, 105), kGreen) << i;
}

TEST_F(DrawRequests, MirroredImagesAreClippedCorrectly) {
    rt::Image halves(20, 10, kRed);
    for (int y = 0; y < 10; ++y) std::fill_n(&halves.at(10, y), 10, kBlue);
    // Nearest filtering keeps the two halves from blending, so exact colours can be compared.
    set_texture(app, 7, std::make_shared<rt::Texture>(halves, rt::Filter::nearest));
    setClip(app, 100, 100, 5, 500);
    sys.shared_data.sprite_hanten_flg = 1;
    // Mirrored, the blue half lies on the left. The clip keeps the first 5 pixels, so they have to
    // come from the right end of the texture, not from its red start.
    SprReqSub(app, 7, 100, 100, kWholePicture);
    const rt::Image seen = render_frame();
    EXPECT_EQ(seen.at(102, 105), kBlue);
    EXPECT_EQ(seen.at(107, 105), kBlack);
}

TEST(ScreenShapes, ShowTheWholePictureInTheMiddle) {
    // The picture is scaled by the smaller of width / 1136 and height / 640. For 1600 × 720 that
    // is 1.125, which makes it 1278 pixels wide and leaves (1600 - 1278) / 2 = 161 on either side.
    const struct {
        const char* name;
        int width, height, columns;
        int left, top, right, bottom;  ///< edges of the 1136 × 640 picture, in pixels
    } shapes[] = {{"16:9", 1280, 720, 1138, 1, 0, 1279, 720},
                  {"20:9", 1600, 720, 1386, 161, 0, 1439, 720},
                  {"4:3", 1024, 768, 1136, 0, 96, 1024, 672},
                  {"16:10", 1280, 800, 1136, 0, 40, 1280, 760}};
    for (const auto& shape : shapes) {
        SCOPED_TRACE(shape.name);
        RenderedGame screen(shape.width, shape.height, shape.columns);
        fillRectRGB(screen.app, 0, 0, 1136, 640, 0xff0000ffu);  // the whole picture
        for (const int x : {0, 1126}) {
            for (const int y : {0, 630}) fillRectRGB(screen.app, x, y, 10, 10, 0xffff0000u);
        }
        const rt::Image seen = screen.render_frame();
        // The right and bottom edges are exclusive, so subtracting 5 gives a point as far inside
        // as adding 4 does on the other side.
        for (const int x : {shape.left + 4, shape.right - 5}) {
            for (const int y : {shape.top + 4, shape.bottom - 5}) EXPECT_EQ(seen.at(x, y), kRed);
        }
        // The red corners are at most 12 pixels wide after scaling, so 14 pixels in the blue has
        // to begin.
        EXPECT_EQ(seen.at(shape.left + 14, shape.top + 4), kBlue);
        // A single pixel of rounding, as in 16:9, doesn't count as a margin. With a real margin
        // the point lies 5 pixels outside the picture, otherwise 50 pixels inside.
        const bool wide = shape.left > 10, high = shape.top > 10;
        EXPECT_EQ(seen.at(shape.left + (wide ? -5 : 50), 300), kBlue)
            << "the margins on the left and right should be filled";
        EXPECT_EQ(seen.at(500, shape.top + (high ? -5 : 50)), high ? kBlack : kBlue)
            << (high ? "the bars above and below should stay black"
                     : "without bars, the picture should reach the edge of the window");
    }
}

TEST_F(DrawRequests, FollowTheWindowWhenItsSizeChanges) {
    sys.isCamChkStart = true;
    render_frame();
    machine.set_resolution(568, 320, false);
    // A frame has to pass after the change before the next one is drawn for the new size.
    machine.run_frame();
    begin_frame();
    fill_square(1100, 600, 30, 0x00ff00);
    // At half size the square covers x 550 to 565 and y 300 to 315.
    EXPECT_EQ(render_frame().at(557, 307), kGreen);
}

TEST(HardShadows, NeedAFastGraphicsCard) {
    EXPECT_TRUE(hard_shadow_chk("llvmpipe (LLVM 15.0.6, 256 bits)"));
    EXPECT_FALSE(hard_shadow_chk("Imagination PowerVR SGX 544"));
}
