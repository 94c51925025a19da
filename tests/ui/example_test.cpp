/*
 * Builds a small page with a list of twelve formations and drives it by touch, keys, gamepad and
 * mouse wheel. The fixture opens a plain page and puts the list page on layer 1 above it, then
 * keeps a pointer to that page's controller so that tests can read the list's state. Input enters
 * through the stage, and the frames run afterwards let animations and page changes finish.
 * Confirming a row opens a dialog, which is how the tests tell marking a row from confirming it.
 */
#include <gtest/gtest.h>

#include "party/formations.h"
#include "ui/framework/bridge_dialogs.h"
#include "ui/framework/driver.h"
#include "ui/framework/input_focus.h"
#include "ui/framework/pages.h"
#include "ui/framework/select_list.h"
#include "ui/screen_stage.h"

namespace {

using namespace seirinki::XdGUI;

// The example of docs/screens.md.

class FormationBook : public ControllerBase {
  public:
    using ControllerBase::ControllerBase;

    // The text for an empty list and the confirm action are in place before show creates the
    // twelve rows. The row callback receives the row number and looks up the name for it.
    void Initialize() override {
        names_.empty_text = "陣形を覚えると";
        names_.on_confirm = [this](int row) {
            Bridge::DialogBeginTypeMessage(app, EDialog::Dialog_Text,
                                           {.text = std::string(seirinki::GetJinkeiName(row))});
        };
        names_.show(12, [](UiElementsBaseList& row, int i) {
            row.GetText("TEXT1")->text = seirinki::GetJinkeiName(i);
        });
    }
    void Setup() override { names_.take_focus(); }

    SelectList<> names_{*this};
};

// The pointer to the book is borrowed from layer 1, which owns the controller. It must not be used
// once that page has closed, so the tests read the list first and go back afterwards.
struct Example : testing::Test {
    ScreenStage stage;
    seirinki::GameLib& app = stage.game.start_game().app;
    FormationBook* book = nullptr;

    Example() {
        add_screen<ViewBase, ControllerBase>(app, "Below");
        add_screen<FormationBook>(app, "Menu01_ItemArm");
        Bridge::XdGUIBegin(app, {.screen = EPrefab::Game01_Yobi_14, .cname = "Below"});
        Bridge::open_page(app, {.screen = EPrefab::Menu01_ItemArm, .layer = 1});
        // The page needs some frames to open before its controller is fetched.
        stage.run_frames(10);
        book = static_cast<FormationBook*>(Driver::layer(app, 1)->Controller.get());
    }
    bool is_dialog_open() { return Bridge::IsDialogRunning(app); }
    void go_back() {
        Bridge::go_back(app);
        stage.run_frames(20);
    }
};

TEST_F(Example, ListWorksByTouchKeyAndPad) {
    stage.write_screenshot("example");
    // This point lies on row 1. The first tap marks the row, and a second tap on the same point
    // confirms it.
    stage.tap(400, 640 - 160);
    EXPECT_EQ(book->names_.selected(), 1);
    EXPECT_FALSE(is_dialog_open());
    stage.tap(400, 640 - 160);
    EXPECT_TRUE(is_dialog_open());
    stage.run_frames(12);
    go_back();
    EXPECT_FALSE(is_dialog_open());

    stage.press(rt::Key::down);
    EXPECT_EQ(book->names_.selected(), 2)
        << "keys should continue from the row that a finger has marked";
    stage.run_frames(10);
    stage.press(rt::Key::down);
    EXPECT_EQ(book->names_.selected(), 3);
    stage.press(rt::PadButton::south);
    EXPECT_TRUE(is_dialog_open());
    stage.run_frames(12);
    // The first step back closes the dialog and the second closes the page. The page below must
    // then be awake again.
    go_back();
    go_back();
    EXPECT_FALSE(Bridge::IsLayerRunning(app, 1));
    EXPECT_FALSE(Bridge::IsSleepLayer(app, 0));
}

TEST_F(Example, FirstTapOnlyMarksWhileTabsHaveTheFocus) {
    constexpr int kRow = 1;
    Bridge::SetLayerTabMax(app, 2, 3);
    book->names_.take_focus();
    // Row 1 is the row under the later tap. As it is selected already, that tap would confirm it
    // if the list had the focus. Here the tap has to bring the focus back from the tabs first.
    book->names_.select(kRow);
    stage.press(rt::Key::down);
    ASSERT_TRUE(InputFocus::GetIsTabMode(app, 1));
    stage.run_frames(10);
    stage.tap(400, 640 - 160);
    EXPECT_EQ(book->names_.selected(), kRow);
    EXPECT_FALSE(is_dialog_open()) << "the first tap should only mark the row";
    EXPECT_FALSE(InputFocus::GetIsTabMode(app, 1));
    stage.tap(400, 640 - 160);
    EXPECT_TRUE(is_dialog_open());
}

TEST_F(Example, FirstKeyPressShowsTheHighlight) {
    book->names_.starts_without_highlight = true;
    // The list is rebuilt so that the changed setting takes effect on row 1.
    book->names_.rebuild(1);
    ASSERT_TRUE(book->names_.is_highlight_hidden());
    stage.press(rt::Key::down);
    EXPECT_FALSE(book->names_.is_highlight_hidden());
    stage.run_frames(10);
    stage.press(rt::Key::enter);
    EXPECT_TRUE(is_dialog_open());
}

TEST_F(Example, SelectionFollowsScrolling) {
    using rt::TouchPhase;
    const auto touch = [&](TouchPhase phase, float y) {
        stage.send_event(
            {.kind = rt::DeviceEvent::Kind::touch, .phase = phase, .position = {400, y}});
    };
    touch(TouchPhase::began, 200);
    // The finger moves in ten steps from 200 to 480, 280 units in all. The 60 frames after its
    // release let the list come to rest before the rows are compared.
    for (int y = 210; y <= 480; y += 30) touch(TouchPhase::moved, static_cast<float>(y));
    touch(TouchPhase::ended, 480);
    stage.run_frames(60);
    EXPECT_GT(book->names_.first_visible_row(), 2);
    EXPECT_EQ(book->names_.selected(), book->names_.first_visible_row());
}

TEST_F(Example, SlowTouchpadScrollingWorks) {
    using Kind = rt::DeviceEvent::Kind;
    // The pointer is placed over the list first, because a wheel event carries the amount of
    // scrolling in its position and not a place on the screen.
    stage.send_event({.kind = Kind::pointer, .position = {400, 400}});
    for (int i = 0; i < 30; ++i) {
        // Thirty steps of -0.1 add up to -3. Each is far less than a whole step, so the list must
        // add them up: if it rounded each one to zero, it would never move.
        stage.send_event({.kind = Kind::wheel, .position = {0, -0.1f}});
        stage.run_frames(3);
    }
    stage.run_frames(60);
    EXPECT_GE(book->names_.first_visible_row(), 2);
}

}  // namespace
