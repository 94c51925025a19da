#include "ui/gallery.h"

#include <gtest/gtest.h>

#include "ui/framework/bridge_dialogs.h"
#include "ui/framework/input_focus.h"
#include "ui/screen_stage.h"

namespace {

using namespace seirinki::XdGUI;

struct Gallery : testing::Test {
    ScreenStage stage;
    seirinki::GameLib& app = stage.app;

    Gallery() {
        add_screen<gallery::View, gallery::Controller>(app, "Gallery");
        Bridge::XdGUIBegin(app, {.screen = EPrefab::Game01_Yobi_14, .cname = "Gallery"});
        stage.run(20);  // keys rest after a change of screens, and before a new list
    }
    gallery::Controller& controller() {
        return *static_cast<gallery::Controller*>(Driver::layer(app, 0)->Controller.get());
    }
    gallery::View& view() {
        return *static_cast<gallery::View*>(Driver::layer(app, 0)->View.get());
    }
};

TEST_F(Gallery, ByFinger) {
    stage.tap(105, 532);
    EXPECT_EQ(controller().pressed, 0);
    stage.run(12);
    stage.shot("gallery_question");
    stage.tap(708, 260);  // no
    stage.run(8);
    stage.tap(455, 532);
    EXPECT_EQ(controller().pressed, 2) << "grey buttons answer too: the screen says why not";
    stage.tap(450, 316);
    EXPECT_EQ(controller().pressed, 100);
    stage.tap(900, 380);
    EXPECT_EQ(view().selected, 3);
    stage.tap(250, 386);  // on the rail
    EXPECT_GT(view().slider.scroll_posi_old(), 0.7f);
}

TEST_F(Gallery, ByKeyAndPad) {
    stage.press(rt::Key::down);
    EXPECT_EQ(InputFocus::Focused(app), view().buttons[1].get());
    stage.shot("gallery_by_key");
    stage.press(rt::PadButton::down);
    stage.press(rt::PadButton::south);
    EXPECT_EQ(controller().pressed, 2);
    stage.press(rt::Key::x);
    EXPECT_EQ(controller().pressed, 100);
    stage.press(rt::PadButton::right);
    EXPECT_EQ(InputFocus::Focused(app), view().list.get());
    for (int i = 0; i < 12; ++i) stage.press(rt::PadButton::down);
    EXPECT_EQ(view().selected, 12);
    stage.press(rt::Key::right);
    EXPECT_EQ(view().selected, 22);
    stage.shot("gallery_list");
    stage.press(rt::Key::left);
    EXPECT_EQ(InputFocus::Focused(app), view().buttons[0].get());
    stage.press(rt::Key::enter);
    stage.run(12);
    EXPECT_TRUE(Bridge::IsDialogRunning(app));
    stage.press(rt::Key::enter);
    stage.run(8);
    EXPECT_FALSE(Bridge::IsDialogRunning(app));
    EXPECT_EQ(InputFocus::Focused(app), view().buttons[0].get()) << "the focus comes back";
}

}  // namespace
