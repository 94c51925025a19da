/*
 * Lays out small XML templates and styled texts and checks rectangles, the order of drawing and
 * the places where lines break. The layout and text tests read numbers directly, while the two
 * canvas tests draw a frame and look at single pixels. Boxes measure y upwards from the bottom,
 * but the pixels of a captured picture count from the top.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>

#include "runtime/ui/arrange.h"
#include "runtime/ui/image.h"
#include "runtime/ui/text.h"
#include "runtime_ui/stage.h"

namespace {

using rt::Rect;
using rt::Vec2;
using rt::ui::Box;

TEST(Box, IsPlacedByItsAnchor) {
    TemplateStage stage;
    const auto screen = stage.open_template(R"(
        <box name="fixed" left="10" top="20" w="100" h="50"/>
        <box name="stretched" left="10" right="30" bottom="5" h="40"/>
        <box name="inner" x="100" y="-50" w="200" h="100"><box name="whole"/></box>)");
    const rt::Camera& camera = *screen.root()->get<rt::Camera>();
    const auto screen_rect = [&](const char* name) {
        const Rect r = screen.get<Box>(name)->screen_rect(camera);
        return Rect{std::round(r.x), std::round(r.y), std::round(r.w), std::round(r.h)};
    };
    // The screen is 1136 by 640. The distance from the top gives 640 - 20 - 50 = 570, and the
    // second box gets its width from both edges, 1136 - 10 - 30 = 1096. The third fills a parent
    // that is moved from the centre of the screen: 568 + 100 - 100 = 568 and 320 - 50 - 50 = 220.
    EXPECT_EQ(screen_rect("fixed"), (Rect{10, 570, 100, 50}));
    EXPECT_EQ(screen_rect("stretched"), (Rect{10, 5, 1096, 40}));
    EXPECT_EQ(screen_rect("whole"), (Rect{568, 220, 200, 100}));
}

TEST(Arrangement, PlacesCopiesInTheSameFrame) {
    TemplateStage stage;
    const auto screen = stage.open_template(R"(
        <row name="row" w="400" h="50" spacing="10"><box name="cell" w="40" h="20"/></row>
        <grid name="grid" w="110" h="200" cell="50 20" spacing="10">
            <box name="first"/><box/><box name="third"/></grid>
        <column name="column" w="100" h="10" spacing="5" padding="0 1 0 2" fits="yes">
            <box w="10" h="20"/><box w="10" h="30"/><box hidden="yes" w="10" h="30"/></column>
        <column name="as wide" w="1" h="1" fits="yes"><box name="hangs" h="8"/><box w="30" h="4"/></column>)");
    rt::Object& copy = rt::ui::clone_beside(*screen.object("cell"));
    // No frame runs in this test, so the layout has to be applied by hand before a position is
    // read.
    copy.get<Box>()->apply_layout();
    // Positions are those of centres. The copy begins after one cell and one gap, 40 + 10 = 50,
    // and half its width is added.
    EXPECT_EQ(copy.get<Box>()->position, Vec2(50 + 20, 50 - 10));
    screen.get<Box>("third")->apply_layout();
    // Two cells and a gap fill the width of 110 exactly, so the third cell begins the second row,
    // 20 + 10 below the top.
    EXPECT_EQ(screen.get<Box>("third")->position, Vec2(25, 200 - 30 - 10));
    // The hidden box adds neither its height nor a gap.
    EXPECT_EQ(screen.get<Box>("column")->size(), Vec2(10, 2 + 20 + 5 + 30 + 1));
    screen.get<Box>("hangs")->apply_layout();
    EXPECT_EQ(screen.get<Box>("hangs")->size(), Vec2(30, 8));
}

TEST(Canvas, BatchesDrawingWithoutChangingTheOrder) {
    TemplateStage stage;
    const auto screen = stage.open_template(R"(
        <image left="0" top="0" w="50" h="50" colour="#ff0000"/>
        <text left="0" top="0" w="50" h="50" text="■"/>
        <image left="100" top="0" w="50" h="50" colour="#00ff00"/>
        <text left="100" top="0" w="50" h="50" text="■"/>
        <image left="0" top="0" w="20" h="20" colour="#0000ff"/>)");
    const rt::Image picture = stage.capture_frame();
    const auto& canvas = *screen.root()->get<rt::ui::Canvas>();
    // The second image may join the first because it touches no text drawn between them. The last
    // one lies on a text and has to come after it.
    EXPECT_EQ(canvas.draw_list().batch_count(), 3u)
        << "there should be one batch for images, one for texts and one for the image on a text";
    EXPECT_EQ(picture.at(10, 10), (rt::Rgba8{0, 0, 255, 255}));
    EXPECT_EQ(picture.at(45, 45), (rt::Rgba8{255, 0, 0, 255}));
    EXPECT_EQ(picture.at(145, 45), (rt::Rgba8{0, 255, 0, 255}));
}

TEST(Canvas, MasksCutAndGroupsFade) {
    TemplateStage stage;
    const auto screen = stage.open_template(R"(
        <image colour="#000000"/>
        <box left="0" top="0" w="100" h="100" mask="10 10 10 10">
            <image x="20" y="0" w="200" h="200" colour="#ffffff"/></box>
        <box left="200" top="0" w="100" h="100" opacity="0.5"><image colour="#ffffff"/></box>)");
    const rt::Image picture = stage.capture_frame();
    // The mask leaves 10 to 90 of the box visible, although the image covers all of it, from -30
    // to 170.
    EXPECT_EQ(picture.at(5, 50).r, 0);
    EXPECT_EQ(picture.at(50, 50).r, 255);
    EXPECT_EQ(picture.at(95, 50).r, 0);
    EXPECT_NEAR(picture.at(250, 50).r, 128, 1);
}

TEST(Text, TagsCloseInAnyOrderAndLinesBreak) {
    TemplateStage stage;
    rt::StyledText look;
    look.text = "<size=40><color=#FF0000>大</size>小</color>無<b>";
    const rt::TextLayout shape = lay_out_text(*stage.font, look, {1000, 100});
    ASSERT_EQ(shape.glyphs.size(), 6u) << "an unknown tag should be shown as text";
    EXPECT_EQ(shape.glyphs[0].scale, 1);
    EXPECT_EQ(shape.glyphs[1].colour, 0xff0000);
    // A size of 40 gives scale 1, so 0.6 means that the text is back at its usual 24.
    EXPECT_EQ(shape.glyphs[1].scale, 0.6f);
    EXPECT_EQ(shape.glyphs[2].colour, -1);

    look.text = "一二三、四";
    look.wrap = true;
    look.font_size = 10;
    const rt::TextLayout lines = lay_out_text(*stage.font, look, {30, 100});
    // Three characters of 10 fill the width of 30, so the comma stands beyond the edge.
    EXPECT_EQ(lines.glyphs[3].pen.y, lines.glyphs[0].pen.y) << "a comma should never begin a line";
    EXPECT_LT(lines.glyphs[4].pen.y, lines.glyphs[0].pen.y);
}

TEST(Text, LinesBreakBetweenPhrases) {
    const TemplateStage stage;
    const auto first_line_length = [&](const char* text, float height = 30) {
        const rt::StyledText look{.text = text, .font_size = 10, .wrap = true};
        // Twelve characters of size 10 fill a line of 120. The default height has room for two
        // lines, and 40 has room for three.
        const rt::TextLayout shape = lay_out_text(*stage.font, look, {120, height});
        return std::ranges::count(shape.glyphs, shape.glyphs[0].pen.y,
                                  [](const auto& glyph) { return glyph.pen.y; });
    };
    EXPECT_EQ(first_line_length("鐘が鳴る間だけ、歩いてこう。"), 8)
        << "the second line shouldn't have only one letter";
    EXPECT_EQ(first_line_length("北の橋を渡る人の靴を見る。"), 13)
        << "the full stop should be allowed to stand beyond the edge";
    EXPECT_EQ(first_line_length("空が明るいね！　どこで食べる？"), 7)
        << "a line shouldn't begin with a space";
    EXPECT_EQ(first_line_length("港町北部倉庫街道沿線東側入口"), 12)
        << "there is no end of a phrase, so the line should be filled";
    // Ending at the comma would leave 15 characters, too many for a second line of 12.
    EXPECT_EQ(first_line_length("鐘が鳴る間だけ、歩いてこう。でも足音は静かに。"), 12)
        << "two full lines shouldn't become three";
    EXPECT_EQ(first_line_length("鐘が鳴る間だけ、歩いてこう。でも足音は静かに。", 40), 8)
        << "the line should end with its phrase if there is room for three lines";
    EXPECT_EQ(first_line_length("鐘が鳴った。……さあ、歩こうか。"), 6)
        << "the pause should move to the next line together with its phrase";
    EXPECT_EQ(first_line_length("帳に「もう、知らない」とある。"), 12)
        << "a quotation should stay in one line if it fits";
    EXPECT_EQ(first_line_length("ミスリルアイスブレードシャツ"), 11)
        << "ャ should never begin a line";
    EXPECT_EQ(first_line_length("マキナアイスブレード＋９９"), 10)
        << "a number shouldn't be divided between two lines";
}

}  // namespace
