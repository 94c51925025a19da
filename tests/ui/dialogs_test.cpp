/*
 * Opens dialogs, help pages and effects above a plain screen and checks how they take input,
 * report answers and give the focus back. Answers arrive through callbacks that write into local
 * variables or, for the shop, a static list. Time is counted in frames: a dialog ignores input for
 * a while after it opens, so tests run some frames before they press a key, and a few more before
 * they read the answer. The later tests follow effects, which can hold back a message, start in a
 * chain or be drawn inside a screen.
 */
#include <gmock/gmock.h>

#include "data/texts/premium.h"
#include "runtime/ui/text.h"
#include "state/game_system.h"
#include "state/save_layout.h"
#include "ui/data/help_charts.h"
#include "ui/framework/bridge_dialogs.h"
#include "ui/framework/driver.h"
#include "ui/framework/driver_dialogs.h"
#include "ui/framework/driver_services.h"
#include "ui/framework/effect.h"
#include "ui/framework/input_focus.h"
#include "ui/framework/item_phase.h"
#include "ui/framework/resource_cache.h"
#include "ui/framework/screen_state.h"
#include "ui/screen_stage.h"

namespace {

using namespace seirinki::XdGUI;
using namespace Info::Chart;
using testing::ElementsAre;

struct Dialogs : testing::Test {
    ScreenStage stage;
    // Initialised after stage, which is declared first, because the game has to be started before
    // its state can be referred to.
    seirinki::GameLib& app = stage.game.start_game().app;

    Dialogs() {
        add_screen<ViewBase, ControllerBase>(app, "Plain");
        // Gives the dialogs a screen to lie on. Its classes are the plain bases, so it does
        // nothing of its own that could disturb a test.
        Bridge::XdGUIBegin(app, {.screen = EPrefab::Game01_Yobi_14, .cname = "Plain"});
        stage.run_frames(3);
    }
};

TEST_F(Dialogs, HelpPagesAreShownOnce) {
    ASSERT_TRUE(ChartDrawChk(app, 0, CHART_BTL_START));
    EXPECT_TRUE(app.ChartDrawFlg);
    // The three pages are dialogs that follow one another, and Enter leads from each to the next.
    // The 20 frames let a new page begin to accept input.
    for (int page = 0; page < 3; ++page) {
        stage.run_frames(20);
        stage.write_screenshot("chart_" + std::to_string(page));
        ASSERT_TRUE(Bridge::IsDialogRunning(app)) << page;
        stage.press(rt::Key::enter);
    }
    stage.run_frames(12);
    EXPECT_FALSE(Bridge::IsDialogRunning(app));
    EXPECT_FALSE(app.ChartDrawFlg);
    EXPECT_FALSE(ChartDrawChk(app, 0, CHART_BTL_START))
        << "help that was read shouldn't appear again";
    EXPECT_FALSE(ChartDrawChk(app, 0, CHART_TAIKI, 0))
        << "this help should only appear in a battle";
}

TEST_F(Dialogs, LongHelpIsSplitDuringBattles) {
    app.battle_flg = true;
    // No battle has been won yet, which holds back all three pages. With the two victories set
    // below, CHART_BREAK may appear.
    for (const int chart : {CHART_BTL_START, CHART_BREAK, CHART_BTMG})
        EXPECT_FALSE(IsChartDraw(app, chart))
            << "the first fight shouldn't be interrupted by help page " << chart;
    set(app, seirinki::saved::battles_won, 2);
    ASSERT_TRUE(ChartDrawChk(app, 0, CHART_BREAK));
    stage.run_frames(20);
    stage.press(rt::Key::enter);
    stage.run_frames(12);
    EXPECT_FALSE(Bridge::IsDialogRunning(app));
    EXPECT_FALSE(IsChartDraw(app, CHART_BREAK_MORE))
        << "the second part of the help should wait until a break skill was used";
    set(app, seirinki::saved::break_skill_count, 1);
    EXPECT_TRUE(IsChartDraw(app, CHART_BREAK_MORE));
}

/// Each dialog can be answered by a tap, by the pad after a step to the left, and by the back key.
TEST_F(Dialogs, CanBeAnsweredByTouchPadAndBackKey) {
    // One kind of dialog with the answers expected for the three ways of input. button is the
    // place to tap.
    struct Case {
        EDialog dialog;
        rt::Vec2 button;
        int by_finger, by_pad, by_back_key;
    };
    constexpr rt::Vec2 kBeside(80, 80);
    // The back key gives the last choice: 1 of two, 2 of three. Answer 0 lies at x = 428 in
    // Dialog_Select2 but at x = 833 in Dialog_Select3, so a place can't be derived from the
    // number. Dialog_Text closes by a tap beside it.
    const Case cases[] = {{EDialog::Dialog_Text, kBeside, 0, 0, 0},
                          {EDialog::Dialog_Select2, {428, 260}, 0, 0, 1},
                          {EDialog::Dialog_Select3, {833, 260}, 0, 0, 2},
                          {EDialog::Dialog_Save_First, {568, 190}, 0, 0, 0}};
    int answer = -1;
    const auto open_dialog = [&](EDialog dialog) {
        // -1 is no possible answer here, so a dialog that never replies can't pass with the result
        // of the one before.
        answer = -1;
        Bridge::DialogBegin(app, dialog,
                            {.text = "始めますか？", .select = {"はい", "いいえ", "あとで"}},
                            [&](int result) { answer = result; });
        stage.run_frames(20);
    };
    for (const Case& one : cases) {
        // Taps elsewhere first, because a button that opens where the last tap was ignores the next
        // tap.
        stage.tap(kBeside.x, kBeside.y);
        open_dialog(one.dialog);
        stage.tap(one.button.x, one.button.y);
        stage.run_frames(3);
        EXPECT_EQ(answer, one.by_finger) << ResourceCache::name_of(one.dialog);
    }
    stage.press(rt::PadButton::left);  // switches to keys, so that the cursor is shown
    for (const Case& one : cases) {
        open_dialog(one.dialog);
        stage.press(rt::PadButton::left);
        stage.press(rt::PadButton::south);
        stage.run_frames(3);
        EXPECT_EQ(answer, one.by_pad) << ResourceCache::name_of(one.dialog);
        open_dialog(one.dialog);
        // Sets the flag of the back key directly, as no key is pressed through the stage here.
        app.sys->wk.menu_soft_key_button = true;
        stage.run_frames(4);
        EXPECT_EQ(answer, one.by_back_key) << ResourceCache::name_of(one.dialog);
    }
}

/// If nothing can be lost, yes is selected first. But a second press right after the one that
/// opened the dialog doesn't count as an answer.
TEST_F(Dialogs, IgnoreInputRightAfterOpening) {
    int answer = -1;
    stage.press(rt::PadButton::left);  // switches to keys, so that the cursor is shown
    Bridge::DialogBegin(
        app, EDialog::Dialog_Select2,
        {.text = "セーブしますか？", .select = {"はい", "いいえ"}, .is_harmless = true},
        [&](int result) { answer = result; });
    // The check at the top of a round judges the press of the round before. After 8 frames the
    // press is ignored and answer is still -1 in the second round. After 20 more it counts and
    // gives 0, the yes that is_harmless selects without a step to the left.
    for (const int frames : {8, 20}) {
        EXPECT_EQ(answer, -1);
        stage.run_frames(frames);
        stage.press(rt::PadButton::south);
        stage.run_frames(3);
    }
    EXPECT_EQ(answer, 0);
}

// The least that can take the focus. It has no object on the screen, so tests read its state from
// IsSelected and IsSelectedSkip.
struct Row : ISelectable {
    rt::Object* Root() const override { return nullptr; }
};

/// A page may open while a dialog is shown. When the dialog closes, the widgets below both must not
/// stay frozen.
TEST_F(Dialogs, ClosingUnfreezesLowerWidgets) {
    Row below, above;
    InputFocus::SetFocusAdd(app, 0, {&below});
    Bridge::DialogBegin(app, EDialog::Dialog_Text, {.text = "セーブしました。"});
    EXPECT_TRUE(below.IsSelectedSkip);
    // The new page takes the focus on layer 1 while the dialog is still open, so below is no
    // longer the newest entry when the dialog ends.
    InputFocus::SetFocusAdd(app, 1, {&above});
    Driver::DialogEnd(app, 0);
    EXPECT_FALSE(below.IsSelectedSkip);
}

TEST_F(Dialogs, CursorReturnsAfterClosingByKey) {
    Row below;
    InputFocus::SetFocusAdd(app, 0, {&below});
    Bridge::DialogBegin(app, EDialog::Dialog_Text, {.text = "セーブしました。"});
    stage.run_frames(20);
    // The dialog has taken the cursor away. This makes sure that the final check sees it return,
    // not that it never left.
    ASSERT_FALSE(below.IsSelected);
    stage.press(rt::PadButton::south);
    stage.run_frames(3);
    EXPECT_FALSE(Bridge::IsDialogRunning(app));
    EXPECT_TRUE(below.IsSelected);
}

/// A shop below the dialog, which receives each new number.
struct Shop : ControllerBase {
    using ControllerBase::ControllerBase;
    // Static because the framework creates the Shop, so the test has no object to ask. The list
    // outlives a dialog and is cleared before the next one opens.
    static inline std::vector<int> counts;
    void RecieveCommand(ECommand command, int count) override {
        if (command == ECommand::ShopBuyNumSet) counts.push_back(count);
    }
};

TEST_F(Dialogs, QuantityChangesAreReported) {
    add_screen<ViewBase, Shop>(app, "Shop");
    Bridge::XdGUIChange(app, {.screen = EPrefab::Game01_Yobi_14, .layer = 0, .cname = "Shop"});
    stage.run_frames(10);
    // The layer now passes for the item shop while Shop remains its controller, so the reported
    // numbers end up in counts.
    Driver::layer(app, 0)->Prefab = EPrefab::Menu01_itemShop;
    int bought = 0;
    const auto open_dialog = [&](QuantityReceiver receiver) {
        Shop::counts.clear();
        DialogSelectQuantity(app, [&] { ++bought; }, "いくつ購入しますか？",
                             {.receiver = receiver, .max_count = 5});
        stage.run_frames(20);
    };
    open_dialog(QuantityReceiver::item_shop);
    stage.tap(813, 335);      // the button for the largest number
    stage.tap(703, 335);      // one more, which has no effect at the largest number
    stage.tap(433, 335, 16);  // one less, by a finger that rests for 16 frames
    stage.tap(568, 220);
    stage.run_frames(3);
    // Opening reports 1 and the largest number 5. The step beyond it reports nothing, one less
    // gives 4, and confirming sends 4 once more.
    EXPECT_THAT(Shop::counts, ElementsAre(1, 5, 4, 4));
    EXPECT_EQ(bought, 1);

    open_dialog(QuantityReceiver::item_shop);
    stage.press(rt::PadButton::right);
    stage.press(rt::PadButton::right_shoulder);
    stage.press(rt::PadButton::left);
    app.sys->wk.menu_soft_key_button = true;
    stage.run_frames(4);
    // Again 1 on opening, then 2 by right, 5 by the shoulder button, 4 by left and 0 for the
    // cancel, which buys nothing.
    EXPECT_THAT(Shop::counts, ElementsAre(1, 2, 5, 4, 0))
        << "cancelling should restore the previous number";
    EXPECT_EQ(bought, 1);

    open_dialog(QuantityReceiver::star_stones);
    // This press comes 20 frames after opening, which is enough for the other dialogs but not when
    // star stones are spent. The press after 20 further frames is accepted.
    stage.press(rt::PadButton::south);
    stage.run_frames(20);
    EXPECT_EQ(bought, 1) << "a second press by mistake shouldn't spend stones";
    stage.press(rt::PadButton::south);
    stage.run_frames(3);
    EXPECT_EQ(app.himituOpenNum, 1);
    EXPECT_EQ(bought, 2);
}

TEST_F(Dialogs, EffectsAreCentredOnTheirElementInWideWindows) {
    constexpr int kStars = 754;
    app.sys->screen_ofx = 100;
    stage.run_frames(2);
    const rt::Object* effect =
        Bridge::Effect::request_over(app, *Driver::LayerRoot(app, 0), kStars);
    ASSERT_NE(effect, nullptr);
    // The tolerance of 1 is small beside the offset of 100, so an effect placed without regard to
    // the offset would be noticed.
    EXPECT_NEAR(effect->position().x, Bridge::ScreenWidth(app) / 2.0, 1);
}

TEST_F(Dialogs, AMessageWaitsForItsEffect) {
    bool read = false;
    Bridge::DialogBeginTypeMessage(
        app, EDialog::Dialog_Text,
        {.text = "武具を合成しました。", .effect = {.id = 754, .x = 568, .y = 320}},
        [&] { read = true; });
    stage.run_frames(30);
    stage.write_screenshot("dialog_effect");
    EXPECT_TRUE(Bridge::Effect::IsRunning(app));
    stage.press(rt::Key::enter);
    EXPECT_TRUE(Bridge::IsDialogRunning(app))
        << "the key shouldn't close the message before its text appears";
    // Steps through the effect without drawing. The bound of 300 keeps an effect that never ends
    // from hanging the test, and the next check then fails.
    for (int i = 0; i < 300 && Bridge::Effect::IsRunning(app); ++i) stage.run_undrawn({});
    EXPECT_FALSE(Bridge::Effect::IsRunning(app));
    // The wait starts anew when the text appears: a press 2 frames later is ignored, and one more
    // than 24 frames later closes the message.
    stage.run_frames(2);
    stage.press(rt::Key::enter);
    stage.run_frames(12);
    EXPECT_FALSE(read) << "a press right after the text has appeared shouldn't close the message";
    stage.run_frames(12);
    stage.press(rt::Key::enter);
    stage.run_frames(12);
    EXPECT_TRUE(read);
}

TEST_F(Dialogs, EffectsOfAChainBeginOneAfterTheOther) {
    // A reference to the live list, so size() gives the number of effects that are still waiting
    // at that moment.
    const auto& later = seirinki::screen_state(app).effects.delayed_effects;
    constexpr int kChain = 5101;
    Bridge::Effect::draw_2d_req(app, 568, 320, kChain);
    std::vector<std::size_t> waiting;
    for (const int frames : {1, 159, 1, 79, 1}) {
        for (int i = 0; i < frames; ++i) stage.run_undrawn({});
        waiting.push_back(later.size());
    }
    // The counts are taken after frames 1, 160, 161, 240 and 241. The second effect therefore
    // starts in frame 161 and the third in frame 241, neither of them a frame early.
    EXPECT_THAT(waiting, ElementsAre(2, 2, 1, 1, 0));
    // No frame runs between these 200 requests, so none can start and leave the list. It stops
    // growing at 100.
    for (int i = 0; i < 200; ++i) Bridge::Effect::draw_2d_req(app, 0, 0, 1, 9);
    EXPECT_EQ(later.size(), 100u);
    Bridge::Effect::MenuEffectAllDestory(app);
    EXPECT_FALSE(Bridge::Effect::IsRunning(app));
}

TEST_F(Dialogs, NoticeFitsThreeLongLines) {
    const auto& lines = seirinki::GDAT::kakinShopMessageTable;
    Bridge::DialogBegin(
        app, EDialog::Dialog_Save_First,
        {.text = Driver::ChangeTextLine({lines.begin(), lines.end()}), .select = {"ＯＫ"}});
    stage.run_frames(12);
    stage.write_screenshot("notice");
    const rt::ui::Mapper dialog(*Driver::layer(app, DialogLayer)->Obj);
    const auto* text = dialog.get<rt::ui::Text>("dialogK/TEXT1");
    // The text is measured against its own box, so a line that is too long fails by its width and
    // a line too many by its height.
    EXPECT_LE(text->text_size().x, text->box().size().x);
    EXPECT_LE(text->text_size().y, text->box().size().y);
}

TEST_F(Dialogs, AnEffectShowsInsideAScreen) {
    Bridge::Effect::UiRequest(app, 568, 320, 2000);
    Bridge::Effect::UiImageSet(app, *Driver::layer(app, 0)->Obj);
    stage.run_frames(30);
    stage.write_screenshot("effect_inside");
    Bridge::Effect::UiImageEnd(app);
    Bridge::Effect::UiEnd(app);
    // The picture is removed with the next frame, not by the calls above.
    stage.run_frames();
    EXPECT_EQ(Driver::layer(app, 0)->Obj->find("EffectImage"), nullptr);
}

}  // namespace
