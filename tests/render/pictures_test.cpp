/*
 * Draws whole scenes of sprites, windows, numbers and texts and compares the finished frame with a
 * stored reference image. Clip, colour and mirroring are kept between calls, so the scenes set
 * them back before drawing things that shouldn't be affected. For windows and numbers the art is
 * first replaced by generated colours, which leaves the choice and the place of the pieces to be
 * compared.
 */
#include <gtest/gtest.h>

#include "render/clip.h"
#include "render/colours.h"
#include "render/images.h"
#include "render/numbers.h"
#include "render/pattern_tables.h"
#include "render/patterns.h"
#include "render/shapes.h"
#include "render/sprites.h"
#include "render/text.h"
#include "render/textures.h"
#include "render/windows.h"
#include "runtime/texture.h"
#include "support/reference_picture.h"
#include "support/screen.h"

using namespace seirinki;
using rt::Rgba8;

namespace {

/// Returns a picture that looks different from every side, like an arrow.
std::shared_ptr<rt::Texture> make_asymmetric_texture() {
    // A yellow triangle fills the lower left and a red patch of 9 × 10 pixels the upper right, so
    // no turn or reflection looks like another.
    rt::Image image(40, 30, {40, 60, 160, 255});
    for (int y = 0; y < 30; ++y) {
        for (int x = 0; x < 40; ++x) {
            if (x < y) image.at(x, y) = {240, 200, 80, 255};
            if (x > 30 && y < 10) image.at(x, y) = {230, 60, 60, 255};
        }
    }
    return std::make_shared<rt::Texture>(std::move(image));
}

/// Replaces the art of patterns by flat colours with a frame, so that the test only depends on
/// their positions.
void paint_flat(RenderedGame& screen, int image) {
    // The sheet must be loaded already, because its size and the rectangles of its patterns are
    // read from the game's state.
    const PatternLists::Size size{screen.sys.tex_width[image], screen.sys.tex_height[image]};
    rt::Image sheet(size.width, size.height);
    for (int p = 0; p < 1935; ++p) {
        const std::int16_t* r = &screen.app.all_ptn[p * 4];
        // Patterns of other sheets are passed over, since their rectangles refer to a different
        // picture.
        if (screen.app.all_idx[p] != image) continue;
        // Derives a channel between 60 and 239 from the pattern number, so that a wrong piece
        // shows up as a wrong colour. Pattern 262 with 37 gives 60 + 9694 % 180 = 214.
        const auto shade = [&](int by) { return static_cast<std::uint8_t>(60 + p * by % 180); };
        // The fill is slightly transparent, which makes overlapping pieces visible.
        const Rgba8 fill{shade(37), shade(71), shade(113), 200};
        for (int y = r[1]; y < r[1] + r[3]; ++y) {
            for (int x = r[0]; x < r[0] + r[2]; ++x) {
                // Only the top and left edges are marked, so a mirrored or turned piece can be
                // recognised.
                const bool edge = x < r[0] + 2 || y < r[1] + 2;
                // Leaves out the pixels of rectangles that reach past the right or bottom edge of
                // the sheet.
                if (x < size.width && y < size.height)
                    sheet.at(x, y) = edge ? Rgba8{255, 255, 255, 255} : fill;
            }
        }
    }
    set_texture(screen.app, image, std::make_shared<rt::Texture>(std::move(sheet)));
}

}  // namespace

TEST(Pictures, SpritesTurnMirrorTintAndShine) {
    RenderedGame screen(568, 320);
    GameLib& app = screen.app;
    screen.sys.isCamChkStart = false;
    set_texture(app, 7, make_asymmetric_texture());
    fillRectGradationRGB(app, 0, 0, 1136, 640, 0x203050, 0x6070a0, 100, 100, 1);
    // Ten columns show the mirroring modes, and six rows show turns from 0 to 300 degrees.
    for (int hanten = 0; hanten < 10; ++hanten) {
        screen.sys.shared_data.sprite_hanten_flg = static_cast<std::int8_t>(hanten);
        for (int turn = 0; turn < 6; ++turn) {
            SprReqSub(app, 7, 20 + hanten * 110, 20 + turn * 70, kWholePicture,
                      {.zoom = {150, 120}, .turn = turn * 60});
        }
    }
    // The flag applies to later sprites too, so it has to be reset before the looks are drawn.
    screen.sys.shared_data.sprite_hanten_flg = 0;
    const struct {
        int flag, alpha, brightness;
        Colour tint;
    } looks[] = {{0, 50, 100, {1, 1, 1, 1}},          {kAdditive, 100, 100, {1, 1, 1, 1}},
                 {kDarkened, 100, 100, {1, 1, 1, 1}}, {0, 100, 50, {1, 0, 0, 1}},
                 {0, 100, 100, {1, 0.4f, 0.4f, 1}},   {kAdditive, 40, 100, {0, 1, 0, 1}}};
    int x = 20;
    for (const auto& look : looks) {
        SprReqSub(app, 7, x, 460, kWholePicture,
                  {.zoom = Vec2(200),
                   .flags = look.flag,
                   .alpha = look.alpha,
                   .brightness = look.brightness,
                   .colour = look.tint});
        x += 100;
    }
    // The clip covers x 660 to 960 and y 470 to 510. The sprites are 72 × 60 pixels, so the first,
    // from 620 to 692, loses its left part, the last, from 920 to 992, loses its right part, and
    // all four lose their upper 20 pixels.
    setClip(app, 660, 470, 300, 40);
    for (int hanten = 0; hanten < 4; ++hanten) {
        screen.sys.shared_data.sprite_hanten_flg = static_cast<std::int8_t>(hanten);
        SprReqSub(app, 7, 620 + hanten * 100, 450, {0, 0, 36, 30}, {.zoom = Vec2(200)});
    }
    // Without the full clip, the line and the rectangle below would be cut off.
    setClip(app, 0, 0, 1136, 640);
    drawLine(app, 20, 560, 600, 620, {1, 1, 0, 1}, 5);
    drawRect(app, 640, 560, 400, 60, {1, 1, 1, 1});
    expect_reference_image("render", "sprites", screen.render_frame());
}

TEST(Pictures, WindowsAndNumbersAreMadeOfPieces) {
    RenderedGame screen;
    GameLib& app = screen.app;
    char_font_set(app, kMainSheet);
    image_ptn_set_name_png(app, "set", 44, "sys01_ptn", 262, 6);
    image_ptn_set_name_png(app, "set", 61, "sys04_ptn", 639, 20);
    // Painting comes after loading, since loading sets the sizes and pattern rectangles that it
    // needs.
    for (const int image : {31, 44, 61}) paint_flat(screen, image);
    const struct {
        int mode, w, h;
    } windows[] = {
        {kWindowPanel, 200, 120}, {kWindowPanel, 60, 60},     {kWindowThin, 160, 80},
        {kWindowBar, 250, 43},    {kWindowSmallBar, 120, 24}, {kWindowPlate, 180, 35},
        {kWindowButton, 180, 36}, {kWindowCell, 72, 50},      {kWindowCell, 72, 72},
        {kWindowSquare, 72, 72},  {kWindowSquare2, 72, 72},
    };
    int x = 10, y = 10;
    for (const int lit : {0, int{kWindowLit}}) {
        for (const auto& window : windows) {
            // Starts a new row when the window would pass x 1130. The step of 130 leaves a gap
            // below the tallest window, which is 120 high.
            if (x + window.w > 1130) x = 10, y += 130;
            window_draw(app, x, y, window.w, window.h, window.mode | lit);
            x += window.w + 12;
        }
    }
    for (const int part : {0, 1, 2, 3, 4}) {
        window_draw(app, 10 + part * 220, 400, 200, 80, kWindowPanel,
                    {.part = static_cast<WindowPart>(part), .alpha = 60});
    }
    stat_gauge_draw(app, 30, 100, 20, 490, 0, 150, 100);
    window_draw(app, 0, 500, 1136, 100, kWindowWide, {.part = WindowPart::dense, .alpha = 50});
    for (int size = 0; size < 10; ++size) {
        // The number contains all ten digits and a sign, so every piece of a size appears.
        draw_kazu_img_fugou(app, -1234567890, 0, 140 + size * 110, 540, size, size, 100);
        draw_kazu_img(app, 0, 4, 140 + size * 110, 570, 0, size, true, 100);
    }
    expect_reference_image("render", "windows", screen.render_frame());
}

TEST(Pictures, TextsInEveryForm) {
    RenderedGame screen;
    GameLib& app = screen.app;
    fillRectRGB(app, 0, 0, 1136, 640, 0xff28356au);
    app.huti_col = 0x10132e;
    app.shadow_col = 0x000000;
    int y = 10;
    // The four styles of each size take rows of 20, 24, 30 and 42 pixels, so the texts end at y
    // 474 and stay on the screen.
    for (const int size : {14, 18, 24, 36}) {
        setFont(app, size);
        for (const int style : {int{kPlain}, int{kBold}, int{kOutlined}, int{kShadowed}}) {
            setColor(app, 0xf3d98a);
            drawString_sub(app, "星の輪、Ring 7", 10, y, style);
            // The colour stays in force, so the right-aligned text is also drawn in this
            // half-transparent white. The next round sets the yellow again.
            setColor(app, 0xffffff, 150);
            drawString_sub(app, "まん中 middle", 700, y, style | kCentred);
            // The byte 0xff never occurs in valid UTF-8, so this also covers text that can't be
            // decoded.
            drawStringRight_sub(app, "右\xff端\U0010fffe", 1126, y, style);  // two unknown letters
            y += size + 6;
        }
    }
    // The text begins 50 pixels left of the clip, and its letters reach below y 40, so it is cut
    // at the side and at the bottom.
    setClip(app, 300, 0, 300, 40);
    setFont(app, 36);
    drawString(app, "ここだけ見える文字です", 250, 15);
    expect_reference_image("render", "texts", screen.render_frame());
}
