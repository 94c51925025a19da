#include <gtest/gtest.h>

#include "ui/data/help_charts.h"
#include "ui/framework/bridge_dialogs.h"
#include "ui/framework/driver.h"
#include "ui/framework/effect.h"
#include "ui/screen_stage.h"

namespace {

using namespace seirinki::XdGUI;
using namespace Info::Chart;

struct Dialogs : testing::Test {
    ScreenStage stage;
    seirinki::GameLib& app = stage.game.begin().app;

    Dialogs() {
        add_screen<ViewBase, ControllerBase>(app, "Plain");
        Bridge::XdGUIBegin(app, {.screen = EPrefab::Game01_Yobi_14, .cname = "Plain"});
        stage.run(3);
    }
};

TEST_F(Dialogs, ChartsAreReadToTheirEndOnce) {
    ASSERT_TRUE(ChartDrawChk(app, 0, CHART_BTL_START));
    EXPECT_TRUE(app.ChartDrawFlg);
    for (int page = 0; page < 3; ++page) {
        stage.run(12);
        stage.shot("chart_" + std::to_string(page));
        ASSERT_TRUE(Bridge::IsDialogRunning(app)) << page;
        stage.press(rt::Key::enter);
    }
    stage.run(12);
    EXPECT_FALSE(Bridge::IsDialogRunning(app));
    EXPECT_FALSE(app.ChartDrawFlg);
    EXPECT_FALSE(ChartDrawChk(app, 0, CHART_BTL_START)) << "it is known now";
    EXPECT_FALSE(ChartDrawChk(app, 0, CHART_TAIKI, 0)) << "only in a battle";
}

TEST_F(Dialogs, AMessageWaitsForItsEffect) {
    bool read = false;
    Bridge::DialogBeginTypeMessage(
        app, EDialog::Dialog_Text,
        {.text = "武具を合成しました。", .effect = {.number = 754, .x = 568, .y = 320}},
        [&] { read = true; });
    stage.run(30);
    stage.shot("dialog_effect");
    EXPECT_TRUE(Bridge::Effect::IsRunning(app));
    stage.press(rt::Key::enter);
    EXPECT_TRUE(Bridge::IsDialogRunning(app)) << "nothing to read yet";
    for (int i = 0; i < 300 && Bridge::Effect::IsRunning(app); ++i) stage.run_unseen({});
    EXPECT_FALSE(Bridge::Effect::IsRunning(app));
    stage.run(2);
    stage.press(rt::Key::enter);
    stage.run(12);
    EXPECT_TRUE(read);
}

TEST_F(Dialogs, ANoticeHoldsThreeLongLines) {
    const auto& lines = seirinki::GDAT::kakinShopMessageTable;
    Bridge::DialogBegin(app, EDialog::Dialog_Save_First,
                        {.text = Driver::ChangeTextLine({lines.begin(), lines.end()}),
                         .select = {"ＯＫ"}});
    stage.run(12);
    stage.shot("notice");
    const rt::ui::Mapper dialog(*Driver::layer(app, DialogLayer)->Obj);
    const auto* text = dialog.get<rt::ui::Text>("dialogK/TEXT1");
    EXPECT_LE(text->text_size().x, text->box().size().x);
    EXPECT_LE(text->text_size().y, text->box().size().y);
}

TEST_F(Dialogs, AnEffectShowsInsideAScreen) {
    Bridge::Effect::UiRequest(app, 568, 320, 2000);
    Bridge::Effect::UiImageSet(app, *Driver::layer(app, 0)->Obj);
    stage.run(30);
    stage.shot("effect_inside");
    Bridge::Effect::UiImageEnd(app);
    Bridge::Effect::UiEnd(app);
    stage.run();
    EXPECT_EQ(Driver::layer(app, 0)->Obj->find("EffectImage"), nullptr);
}

}  // namespace
