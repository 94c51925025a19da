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

struct Example : testing::Test {
    ScreenStage stage;
    seirinki::GameLib& app = stage.game.begin().app;
    FormationBook* book = nullptr;

    Example() {
        add_screen<ViewBase, ControllerBase>(app, "Below");
        add_screen<FormationBook>(app, "Menu01_ItemArm");
        Bridge::XdGUIBegin(app, {.screen = EPrefab::Game01_Yobi_14, .cname = "Below"});
        Bridge::open_page(app, {.screen = EPrefab::Menu01_ItemArm, .layer = 1});
        stage.run(10);
        book = static_cast<FormationBook*>(Driver::layer(app, 1)->Controller.get());
    }
    bool told() { return Bridge::IsDialogRunning(app); }
    void back() {
        Bridge::go_back(app);
        stage.run(20);
    }
};

TEST_F(Example, ListsAreChosenFromByFingerKeyAndPad) {
    stage.shot("example");
    stage.tap(400, 640 - 160);
    EXPECT_EQ(book->names_.selected(), 1);
    EXPECT_FALSE(told());
    stage.tap(400, 640 - 160);
    EXPECT_TRUE(told());
    stage.run(12);
    back();
    EXPECT_FALSE(told());

    stage.press(rt::Key::down);
    EXPECT_EQ(book->names_.selected(), 2)
        << "keys should continue from the row that a finger has marked";
    stage.run(10);
    stage.press(rt::Key::down);
    EXPECT_EQ(book->names_.selected(), 3);
    stage.press(rt::PadButton::south);
    EXPECT_TRUE(told());
    stage.run(12);
    back();
    back();
    EXPECT_FALSE(Bridge::IsLayerRunning(app, 1));
    EXPECT_FALSE(Bridge::IsSleepLayer(app, 0));
}

TEST_F(Example, AFingerMarksARowFirstWhileKeysAreInTheTabs) {
    constexpr int kRow = 1;
    Bridge::SetLayerTabMax(app, 2, 3);
    book->names_.take_focus();
    book->names_.select(kRow);
    stage.press(rt::Key::down);
    ASSERT_TRUE(InputFocus::GetIsTabMode(app, 1));
    stage.run(10);
    stage.tap(400, 640 - 160);
    EXPECT_EQ(book->names_.selected(), kRow);
    EXPECT_FALSE(told()) << "the first tap should only mark the row";
    EXPECT_FALSE(InputFocus::GetIsTabMode(app, 1));
    stage.tap(400, 640 - 160);
    EXPECT_TRUE(told());
}

TEST_F(Example, KeysSeeTheOnlyRowThatAFingerHadStillToMark) {
    book->names_.starts_without_highlight = true;
    book->names_.rebuild(1);
    ASSERT_TRUE(book->names_.is_highlight_hidden());
    stage.press(rt::Key::down);
    EXPECT_FALSE(book->names_.is_highlight_hidden());
    stage.run(10);
    stage.press(rt::Key::enter);
    EXPECT_TRUE(told());
}

TEST_F(Example, TheSelectionFollowsAFingerThatScrolls) {
    using rt::TouchPhase;
    const auto touch = [&](TouchPhase phase, float y) {
        stage.happen({.kind = rt::DeviceEvent::Kind::touch, .phase = phase, .position = {400, y}});
    };
    touch(TouchPhase::began, 200);
    for (int y = 210; y <= 480; y += 30) touch(TouchPhase::moved, static_cast<float>(y));
    touch(TouchPhase::ended, 480);
    stage.run(60);
    EXPECT_GT(book->names_.first_visible_row(), 2);
    EXPECT_EQ(book->names_.selected(), book->names_.first_visible_row());
}

TEST_F(Example, TwoFingersOnATouchpadScrollAsSlowlyAsTheyLike) {
    using Kind = rt::DeviceEvent::Kind;
    stage.happen({.kind = Kind::pointer, .position = {400, 400}});
    for (int i = 0; i < 30; ++i) {
        stage.happen({.kind = Kind::wheel, .position = {0, -0.1f}});
        stage.run(3);
    }
    stage.run(60);
    EXPECT_GE(book->names_.first_visible_row(), 2);
}

}  // namespace
