/*
 * Tests the widgets that screens are made of, each on a small scene or template of its own instead
 * of a screen of the game. Results are read from the objects themselves: sprites of digits,
 * positions of boxes, the scale of a held button. The tests of the scroll list share a fixture
 * that plays the part of the screen and keeps the selected row, which the list asks for and
 * changes through callbacks.
 */
#include <gmock/gmock.h>

#include "runtime_ui/stage.h"
#include "support/test_game.h"
#include "ui/framework/driver.h"
#include "ui/framework/language_setters.h"
#include "ui/framework/layout.h"
#include "ui/framework/number.h"
#include "ui/framework/pattern.h"
#include "ui/framework/presets.h"
#include "ui/framework/press_animation.h"
#include "ui/framework/scroll_list.h"

namespace {

using namespace seirinki::XdGUI;
using rt::TouchPhase;
using testing::ElementsAre;
using namespace std::chrono_literals;

/// A row of digits whose glyphs can be read back as letters.
struct Digits {
    // The letter at an index stands for the glyph at the same index. The dots fill the indices 14
    // to 20 after the `x`, so that `%` comes last, at 21.
    static constexpr std::string_view kSigns = "0123456789 +-:x......%";

    rt::Scene scene;
    std::vector<rt::Object*> places;
    // The places from left to right, in the order in which `read` puts them together.
    GlyphSet glyphs;
    UiNumber number;

    explicit Digits(int count) {
        for (std::size_t i = 0; i < kSigns.size(); ++i) {
            // The sprites are empty, but each is an object of its own, and that is enough to tell
            // them apart.
            glyphs.push_back(std::make_shared<rt::ui::Sprite>());
        }
        for (int i = 0; i < count; ++i) {
            places.push_back(&scene.create("digit"));
            places.back()->add<rt::ui::Image>();
        }
        number = UiNumber(places, glyphs);
    }
    // Finds the sprite of each place in the set by identity and turns its index into a letter.
    // Every place needs to have received a glyph from the set first.
    std::string read() const {
        std::string text;
        for (const rt::Object* place : places) {
            const auto glyph = std::ranges::find(glyphs, place->get<rt::ui::Image>()->sprite);
            text += kSigns[glyph - glyphs.begin()];
        }
        return text;
    }
};

TEST(Number, IsRightAligned) {
    using Write = void (*)(UiNumber&);
    struct Case {
        int places;
        Write write;
        const char* shown;
    };
    // The edge cases: a number with too many digits keeps the last ones, and a negative one shows
    // nines. `SetNumber(7, 1, 2)` uses only two places from index 1, so the 7 stands at index 2.
    // 41 days and 17 hours are 984 + 17 = 1001 hours, of which the three places for hours show the
    // last three digits, as a 1 without leading zeros.
    const Case kCases[] = {
        {8, [](UiNumber& n) { n.SetNumber(1234); }, "    1234"},
        {8, [](UiNumber& n) { n.SetNumber(1234, 0, 8, UiNumber::ZERO_FILL_MODE); }, "00001234"},
        {4, [](UiNumber& n) { n.SetNumber(0); }, "   0"},
        {4, [](UiNumber& n) { n.SetNumber(-5); }, "9999"},
        {8, [](UiNumber& n) { n.SetNumber(123456789); }, "23456789"},
        {6, [](UiNumber& n) { n.SetNumber(7, 1, 2); }, "  7   "},
        {5, [](UiNumber& n) { n.SetMinus(2); }, "   --"},
        {6, [](UiNumber& n) { n.SetSkillPowerNumber(120, 3); }, " 120x3"},
        {6, [](UiNumber& n) { n.SetSkillPowerNumber(0, 3); }, "   ---"},
        {5, [](UiNumber& n) { n.SetGatyaNumber(5, 7); }, " 5%07"},
        {9, [](UiNumber& n) { n.SetTime(125, 3, 9); }, "125:03:09"},
        {9, [](UiNumber& n) { n.SetTime(41 * 24h + 17h); }, "  1:00:00"},
    };
    // Every case gets a new row, so no glyph is left over from the one before.
    for (const Case& c : kCases) {
        Digits digits(c.places);
        c.write(digits.number);
        EXPECT_EQ(digits.read(), c.shown);
    }
}

TEST(Number, StaysHiddenUntilTheNextNumber) {
    Digits digits(3);
    digits.number.SetNumber(12);
    // The last argument hides the row. The 99 isn't written either, so the sprites still read 12.
    digits.number.SetNumber(99, 0, UiNumber::kWholeRow, UiNumber::MARK_TYPE_SPACE, true);
    EXPECT_FALSE(digits.places[0]->active());
    EXPECT_EQ(digits.read(), " 12");
    digits.number.SetNumber(5);
    EXPECT_TRUE(digits.places[0]->active());
    // Hiding by `SetActive` lasts, whereas the hiding above ends with the next number.
    digits.number.SetActive(false);
    digits.number.SetNumber(6);
    EXPECT_FALSE(digits.places[0]->active())
        << "a hidden number should stay hidden when its value changes";
}

// Checks how many rows of 60 fit into a view and how far apart they stand, given a wanted number
// of rows, or -1 for none.
TEST(Lists, AreMeasuredByTheirTemplate) {
    TemplateStage stage;
    struct Case {
        int asked;
        float height;
        bool packs;
        int rows;
        float spacing;
    };
    // Seven rows take 420. With six gaps of 10 they fill 480 exactly, so the last row needs no gap
    // after it. At 500, 80 are left, which is 11 for each of the seven rows, rounded down; at 490
    // it is 10 again. Nine rows don't fit and become seven.
    for (const Case& c :
         {Case{7, 500, true, 7, 11}, Case{9, 500, true, 7, 11}, Case{-1, 480, true, 7, 10},
          Case{7, 480, false, 7, 10}, Case{7, 490, true, 7, 10}}) {
        const Mapper screen = stage.open_template(R"(<scroll name="view" h="0" content="rows">
            <column name="rows" h="0" spacing="0 10" places="no"/></scroll>)");
        // The height has to be set before the setup, which measures the view.
        screen.get<rt::ui::Box>("view")->size_offset.y = c.height;
        const ListMetrics list = SetupScrollList(screen, c.asked, 60, "view", "rows", c.packs);
        EXPECT_EQ(list.ItemInView, c.rows) << c.asked;
        EXPECT_EQ(list.group->spacing.y, c.spacing) << c.asked;
        // The height of an item includes the gap, so it is the distance from one row to the next:
        // 71 in the first case.
        EXPECT_EQ(list.ItemHeight, 60 + c.spacing) << c.asked;
    }
}

// A list of 12 rows, each 20 high, in a view of 100, so five rows are in view and the last page
// starts at row 7. The members depend on those above them, so their order matters: the list needs
// the game and the screen.
struct ScrollList : testing::Test {
    TemplateStage stage;
    TestGame game;
    Mapper screen = stage.open_template(R"(
        <scroll name="DataList" h="100" content="rows"><column name="rows" h="0" places="no"/>
            <box name="list"><column name="select" places="no"><box name="row" h="20"/></column>
            </box></scroll>
        <box name="scrollbar"><bar name="scrollbar_main"/></box>)");
    UiScrollListV<UiElementsBaseList> list{game.app, screen, *screen.object("select/row")};
    // Stands for the selection that a screen would keep; the list has access to it only through
    // the two callbacks.
    int selected = 0;

    ScrollList() {
        list.Make(12, [](UiElementsBaseList&, int) {});
        list.m_FuncGetSelected = [this] { return selected; };
        list.m_ActionSelected = [this](int row) { selected = row; };
    }
    // The index of the row at the top of the view.
    int first() const { return list.Snap->m_Index; }
};

TEST_F(ScrollList, FollowsFingers) {
    EXPECT_EQ(list.ItemInView, 5);
    // Turns a whole page, from row 0 to row 5, and reports that it moved.
    EXPECT_TRUE(list.MoveScrollPos(1, true));
    EXPECT_EQ(first(), 5);
    EXPECT_EQ(selected, 0) << "scrolling the view shouldn't change the selection";
    list.ScrollBar.OnClickButtonDown();
    EXPECT_TRUE(list.ScrollBar.IsBottom());
    // From the last of the 12 rows, one step forward wraps round to row 0, and the view follows
    // the selection to the top.
    selected = 11;
    EXPECT_TRUE(list.MoveScrollSelect(1));
    EXPECT_EQ(selected, 0);
    EXPECT_EQ(first(), 0);
    list.IsScroll = false;
    EXPECT_FALSE(list.MoveScrollPos(1, true));
}

TEST_F(ScrollList, OnlyScrollsWithoutASelection) {
    // From here on `MoveScrollSelect` turns pages and wraps round, instead of moving a selection.
    list.m_ScrollNoSelected = true;
    EXPECT_TRUE(list.MoveScrollSelect(-1));
    EXPECT_EQ(first(), 7) << "the list should go from the top to the last page";
    EXPECT_TRUE(list.MoveScrollSelect(1));
    EXPECT_EQ(first(), 0);
    // Four rows fit into the view of five.
    list.Make(4, [](UiElementsBaseList&, int) {});
    EXPECT_FALSE(list.MoveScrollSelect(1)) << "a list that fits shouldn't scroll";
}

TEST_F(ScrollList, KeysMoveOnFromTheLastPage) {
    Driver::state(game.app).KeyInputFlag = true;
    selected = 11;
    // Made again with the selected row, so that the list starts out at its end.
    list.Make(
        12, [](UiElementsBaseList&, int) {}, selected);
    list.MoveScrollSelect(1);
    EXPECT_EQ(selected, 0) << "the selection should go from the last row to the first";
    EXPECT_EQ(first(), 0);
    // No row has the number -1, so the 0 expected below proves that the callback ran.
    int acted = -1;
    list.m_ActionLeftRight = [&](int row) { acted = row; };
    list.MoveScrollPos(1, true);
    EXPECT_EQ(acted, 0) << "`m_ActionLeftRight` should be called with the selected row, 0, instead "
                           "of turning the page";
    EXPECT_EQ(selected, 0);
}

// Each call starts from the positions that the one before it left, so the steps can't be reordered
// without new numbers.
TEST(Layout, PlacesCopies) {
    TemplateStage stage;
    const Mapper screen = stage.open_template(
        "<row spacing='20' places='no'><box name='cell' x='5' w='100' h='40'/></row>");
    std::vector<rt::ui::Box*> copies;
    for (rt::Object* copy : Layout::make_copies(screen, "cell", 3))
        copies.push_back(&rt::ui::box_of(*copy));
    const auto places = [&] {
        std::vector<std::pair<float, float>> places;
        for (const rt::ui::Box* box : copies) places.push_back({box->position.x, box->position.y});
        return places;
    };
    using Pair = std::pair<float, float>;
    // Only two of the three copies are centred. Cells of 100 with a gap of 20 are 120 apart, hence
    // -60 and 60, and the third stays at its 5 from the template.
    Layout::CenteringH(copies, 0, 2);
    EXPECT_THAT(places(), ElementsAre(Pair(-60, 0), Pair(60, 0), Pair(5, 0)));
    // Stacks the copies by their height of 40 and leaves x alone.
    Layout::AlignmentTab(copies, Layout::EDir::Vertical);
    EXPECT_THAT(places(), ElementsAre(Pair(-60, 0), Pair(60, -40), Pair(5, -80)));
    // Two columns, 100 + 10 apart and centred on the first copy's x of -60, give -115 and -5. The
    // next row is 40 + 5 lower.
    Layout::Centering(copies, 2, {10, 5});
    EXPECT_THAT(places(), ElementsAre(Pair(-115, 0), Pair(-5, 0), Pair(-115, -45)));
    // Rows of two copies and of one, without gaps, each centred on -115, where the first copy
    // stood. The two rows of 40 lie at 20 and -20.
    Layout::CenterRows(copies, {2, 1});
    EXPECT_THAT(places(), ElementsAre(Pair(-165, 20), Pair(-65, 20), Pair(-115, -20)));
    EXPECT_EQ(Layout::make_copies(screen, "cell", 2).size(), 2u);
    // The index has to be built anew, or the search wouldn't reflect the copies just made.
    screen.rebuild_index();
    EXPECT_EQ(screen.all("cell(Clone)").size(), 2u) << "the earlier copies should be gone";
}

TEST(Boxes, ArePlacedByTheirAnchor) {
    rt::Scene scene;
    auto& screen = rt::ui::box_of(scene.create("screen"));
    auto& box = rt::ui::box_of(scene.create("box", &screen.object()));
    screen.size_offset = {1000, 500};
    box.size_offset = {100, 50};
    // The right top corner of the parent lies at (500, 250) from its centre, and the offset moves
    // the box's corner to (490, 230).
    SetAnchor(box, AnchorPresets::TopRight, -10, -20);
    SetPivot(box, PivotPresets::TopRight);
    EXPECT_EQ(rt::Vec2(box.corners()[2]), rt::Vec2(490, 230));
    SetAnchor(box, AnchorPresets::BottomStretch);
    EXPECT_EQ(rt::Vec2(box.corners()[2]), rt::Vec2(500, 250))
        << "only the offset should have changed, not the anchor";
    // Stretched across, the box adds its own 100 to the parent's width of 1000, while the height
    // stays its own.
    SetAnchor(box, AnchorPresets::HorStretchBottom);
    EXPECT_EQ(box.size(), rt::Vec2(1100, 50));
}

/// How a button looks while a finger holds it, slides off and comes back.
TEST(Buttons, LookPressedWhileHeld) {
    TemplateStage stage;
    const Mapper screen = stage.open_template(R"(
        <button name="big_sc_button" left="100" bottom="100" w="200" h="100" sprite=""/>
        <button name="plain" left="400" bottom="100" w="200" h="100" sprite=""/>)");
    rt::Object& big = *screen.object("big_sc_button");
    rt::ui::Box& plain = *screen.get<rt::ui::Box>("plain");
    auto& press = big.add<ButtonAnimePushMove>();
    auto& push = plain.object().add<ButtonAnimePushMove>();
    const rt::Vec2 rest = plain.position;

    // One unit inside the corner. Pressed, the button is only 180 wide instead of 200, so the
    // finger may lie beside what is drawn; if that counted as leaving, the button would flicker.
    stage.send_touch(TouchPhase::began, 101, 101);
    for (int i = 0; i < 4; ++i) {
        EXPECT_EQ(big.scale().x, 0.9f)
            << "the button should stay pressed at its edge, frame after frame";
        stage.send_touch(TouchPhase::moved, 101, 101);
    }
    // Off the button, so it gets its full size back although the finger is still down.
    stage.send_touch(TouchPhase::moved, 50, 50);
    EXPECT_EQ(big.scale().x, 1);
    stage.send_touch(TouchPhase::moved, 200, 150);
    EXPECT_TRUE(press.isPointerDown) << "a finger that slides back should press the button again";
    stage.send_touch(TouchPhase::ended, 200, 150);
    EXPECT_EQ(big.scale(), rt::Vec3(1));

    // The same component shifts this button instead of shrinking it. The finger at the left top
    // corner is then outside the shifted box, yet the button stays pressed.
    stage.send_touch(TouchPhase::began, 401, 199);
    stage.send_touch(TouchPhase::moved, 401, 199);
    EXPECT_EQ(plain.position, rest + rt::Vec2(3, -3));
    stage.send_touch(TouchPhase::ended, 401, 199);
    EXPECT_EQ(plain.position, rest);

    plain.object().get<rt::ui::Image>()->colour = {0.5f, 0.5f, 0.5f, 1};
    stage.send_touch(TouchPhase::began, 450, 150);
    EXPECT_FALSE(push.isPointerDown) << "a grey button shouldn't move";
    stage.send_touch(TouchPhase::ended, 450, 150);
}

// The slider begins at 100 and is 200 wide, so a tap at 150 means 50 / 200 = 0.25. The second tap
// changes nothing but is reported all the same.
TEST(Sliders, ReportTheirValueOnEveryTouch) {
    TemplateStage stage;
    const Mapper screen = stage.open_template("<slider left='100' bottom='100' w='200' h='40'/>");
    std::vector<float> told;
    screen.get<rt::ui::Slider>("slider")->on_change.add([&](float v) { told.push_back(v); });
    stage.tap(150, 120);
    stage.tap(150, 120);
    EXPECT_THAT(told, ElementsAre(0.25f, 0.25f));
}

TEST(Blink, RestsAtBothEnds) {
    // The swing takes 1.5 and starts in the middle, at 1. It is at the top after a quarter, 0.375,
    // and at the bottom after three quarters, 1.125; the added 3 are two full swings. With equal
    // ends the value never changes.
    EXPECT_FLOAT_EQ(getAmplitude(0.5f, 1.5f, 1.5f, 0), 1);
    EXPECT_FLOAT_EQ(getAmplitude(0.5f, 1.5f, 1.5f, 0.375f), 1.5f);
    EXPECT_FLOAT_EQ(getAmplitude(0.5f, 1.5f, 1.5f, 1.125f + 3), 0.5f);
    EXPECT_FLOAT_EQ(getAmplitude(0.7f, 0.7f, 1.5f, 0.3f), 0.7f);
}

TEST(Language, SelectsTextsAndObjects) {
    TemplateStage stage;
    TestGame game;
    const Mapper screen =
        stage.open_template("<text/><box name='both'/><box name='a'/><box name='b'/>");
    auto& words = screen.object("text")->add<TextSetter>(game.app);
    words.JPN = "月";
    words.ENG = "mm";
    auto& objects = screen.object("both")->add<SceneObjectActiveSetter>(game.app);
    objects.JPN = screen.object("a");
    objects.ENG = screen.object("b");
    // Set after the setters were added; the frame that follows makes them apply the language.
    game.sys.japan = true;
    stage.machine.run_frame();
    EXPECT_EQ(screen.get<rt::ui::Text>("text")->text, "月");
    EXPECT_TRUE(screen.object("a")->active());
    EXPECT_FALSE(screen.object("b")->active());
    // Switches this one text directly, without a frame and without touching the flag.
    words.SetENG();
    EXPECT_EQ(screen.get<rt::ui::Text>("text")->text, "mm");
}

}  // namespace
