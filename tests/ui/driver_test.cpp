/*
 * Checks how the driver opens, fades, puts to sleep and closes screens, and which calls a screen
 * gets on the way. The test screens write their calls into one shared list, which a test empties
 * when it reads it, so each reading covers the time since the last one. As the driver does much of
 * its work when a frame runs, the tests advance frame by frame and compare complete lists of calls
 * or opacities. The last ones cover dialogs, the back key and the frozen picture shown during a
 * rebuild.
 */
#include <gmock/gmock.h>

#include "input/keys.h"
#include "render/layers.h"
#include "render/models.h"
#include "runtime/camera.h"
#include "runtime/ui/group.h"
#include "runtime/ui/image.h"
#include "script/history.h"
#include "state/game_system.h"
#include "ui/framework/bridge_dialogs.h"
#include "ui/framework/driver_fades.h"
#include "ui/framework/driver_services.h"
#include "ui/framework/input_focus.h"
#include "ui/framework/resource_cache.h"
#include "ui/screen_stage.h"

namespace {

using namespace seirinki::XdGUI;
using testing::ElementsAre;

/// All calls that screens got, in order: "layer:call".
std::vector<std::string> calls;

/// Called once by the next screen that runs.
std::function<void()> on_next_run;

// Writes down what the driver calls, with the layer in front, so the order across several screens
// can be read from one list.
struct Reporter : ControllerBase {
    using ControllerBase::ControllerBase;
    void record_call(const char* call) const {
        calls.push_back(std::to_string(Layer) + ":" + call);
    }
    void Initialize() override { record_call("Initialize"); }
    void Setup() override { record_call("Setup"); }
    void Run() override {
        // Run comes every frame, so the first one is enough. Otherwise the list would depend on
        // how many frames a test waits.
        if (++runs_ == 1) record_call("Run");
        // The action is taken out before it is called. It therefore runs once, even if several
        // screens run in this frame, and it may set a new one.
        if (const auto act = std::exchange(on_next_run, nullptr)) act();
    }
    void EndStart() override { record_call("EndStart"); }
    void DestroyBegin() override { record_call("DestroyBegin"); }
    void DestroyEnd() override { record_call("DestroyEnd"); }
    void WakeupEnd() override { record_call("WakeupEnd"); }
    void RecieveCommand(ECommand, int param) override {
        record_call(("command " + std::to_string(param)).c_str());
    }

  private:
    int runs_ = 0;
};

struct PlainView : ViewBase {
    using ViewBase::ViewBase;
};

// The request named plain leaves the layer and the transition at their defaults; tests that need
// others change a copy.
struct Screens : testing::Test {
    ScreenStage stage;
    seirinki::GameLib& app = stage.app;
    const ScreenRequest plain{.screen = EPrefab::Game01_Yobi_14, .cname = "Reporter"};

    Screens() {
        // The list is global and may still hold calls from the test before.
        calls.clear();
        add_screen<PlainView, Reporter>(app, "Reporter");
    }
    float overlay_opacity() const {
        const auto& parts = Driver::state(app).elements;
        const rt::Object* black = parts.object("Overlap");
        // An overlay that is switched off counts as 0, whatever alpha its colour still has.
        return black->active() ? black->get<rt::ui::Image>()->colour.a : 0;
    }
    float layer_opacity(int number) const {
        return Driver::LayerRoot(app, number)->get<rt::ui::Group>()->opacity;
    }
    // Returns the calls and leaves an empty list behind, so the next check sees only new ones.
    std::vector<std::string> take_calls() { return std::exchange(calls, {}); }
};

TEST(TemplateTable, ReadsOnlyQuotedText) {
    // The complete quoted texts are A.xml with its folder, B, the mark with ## and D1.xml. Counted
    // from 0, the first dialog is number 3. The bare words are skipped, as is the last text, whose
    // quote never closes, and paths lose their .xml.
    const auto table =
        ResourceCache::parse_table(R"(0 "XdGUI/Xml/A.xml", note "B""## dialogs" "D1.xml" "open)");
    ASSERT_EQ(table.PrefabList.size(), 2u);
    EXPECT_EQ(table.PrefabList[0].path, "XdGUI/Xml/A");
    EXPECT_EQ(table.DialogListIdx, 3);
    ASSERT_EQ(table.DialogList.size(), 1u);
    EXPECT_EQ(table.DialogList[0].path, "D1");
}

TEST_F(Screens, OpenStackSleepWakeAndEnd) {
    ASSERT_TRUE(Bridge::XdGUIBegin(app, plain));
    EXPECT_FALSE(Bridge::XdGUIBegin(app, plain)) << "a screen is already open";
    stage.run_frames(2);
    EXPECT_THAT(take_calls(), ElementsAre("0:Initialize", "0:Setup", "0:Run"));

    // This screen opens together with the next one, which gets the layer above.
    Bridge::XdGUIStack(app, plain);
    Bridge::XdGUIAdd(app, plain);
    stage.run_frames(2);
    // Screens that open together go through each stage side by side: both are initialised before
    // the first is set up, and both are set up before the first runs.
    EXPECT_THAT(take_calls(), ElementsAre("1:Initialize", "2:Initialize", "1:Setup", "2:Setup",
                                          "1:Run", "2:Run"));

    Bridge::XdGUISleep(app, 1);
    // Three screens are open. Layer 0 is the sender and layer 1 sleeps, which leaves layer 2 to
    // get the 7.
    Bridge::SendCommandActive(app, ECommand::Back, 7, {}, 0, true);
    EXPECT_THAT(take_calls(), ElementsAre("2:command 7"))
        << "the command should reach neither its sender nor a sleeping screen";
    Bridge::XdGUIWakeup(app, 1);
    EXPECT_THAT(take_calls(), ElementsAre("1:WakeupEnd"));

    bool there_when_called = false;
    // The callback comes while the layer still exists, so it can still look at the screen that is
    // closing.
    Bridge::XdGUIEndLayer(app, 2, ETransition::None,
                          [&] { there_when_called = Bridge::IsLayerRunning(app, 2); });
    EXPECT_TRUE(there_when_called);
    stage.run_frames();
    EXPECT_THAT(take_calls(), ElementsAre("2:EndStart", "2:DestroyBegin", "2:DestroyEnd"));

    Bridge::XdGUIEnd(app);
    EXPECT_FALSE(Bridge::XdGUIBegin(app, plain)) << "no new screen should open yet, because the "
                                                    "closed ones exist until the end of the frame";
    stage.run_frames();
    // Both screens learn of the end before the first is destroyed. Closing everything without a
    // fade leaves out DestroyBegin, which closing a single layer does send.
    EXPECT_THAT(take_calls(),
                ElementsAre("0:EndStart", "1:EndStart", "0:DestroyEnd", "1:DestroyEnd"));
    EXPECT_FALSE(Bridge::IsActive(app));
    EXPECT_TRUE(Bridge::XdGUIBegin(app, plain));
}

TEST_F(Screens, HiddenModelsStayHidden) {
    Bridge::XdGUIBegin(app, plain);
    seirinki::model_data_read(app, 0, "chr/mark");
    const rt::Object* model = seirinki::model_object(app, 0);
    ASSERT_TRUE(model);
    // Bit n of the mask stands for layer n. For a model on layer 5, the mask is shifted right by 5
    // and its lowest bit must be 0, or this camera would draw the model over the screens.
    EXPECT_FALSE(Driver::Camera(app)->mask >> model->layer() & 1u);
}

TEST_F(Screens, LogCoversTextOnHigherLayers) {
    seirinki::rireki_init(app);
    // The text is on a higher layer if the map is enlarged or a light is drawn.
    for (const int words : {2, 6}) {
        app.sys->cam_layer = words;
        seirinki::rireki_draw(app);
        // No frame runs in this test, so the depth has to be updated by hand. A camera of greater
        // depth draws later and so covers the others.
        Bridge::update_camera_depth(app);
        EXPECT_GT(Driver::Camera(app)->depth,
                  seirinki::layer_camera(app, words)->get<rt::Camera>()->depth);
    }
}

TEST_F(Screens, ScreenIsCreatedWhenTheFadeIsBlack) {
    Bridge::XdGUIBegin(app, plain);
    stage.run_frames(10);
    take_calls();
    Bridge::SetFadeSpeed(app, 8);
    ScreenRequest next = plain;
    next.layer = 1;
    next.trans = ETransition::Fade;
    Bridge::XdGUIAdd(app, next);
    // The first step is made by the request itself: at speed 8 the overlay is already at 1/8
    // before a frame has run.
    std::vector<float> black{overlay_opacity()};
    for (int frame = 1; frame <= 16; ++frame) {
        // The list is checked before the frame runs. It is still empty at the start of frame 8 and
        // filled at the start of frame 9, when the overlay has been fully black since frame 7.
        EXPECT_EQ(calls.empty(), frame <= 8) << "the screen should be built in frame 8";
        EXPECT_FALSE(Driver::IsFrameInteractable(app)) << frame;
        stage.run_frames();
        black.push_back(overlay_opacity());
    }
    EXPECT_THAT(black, ElementsAre(.125f, .25f, .375f, .5f, .625f, .75f, .875f, 1, .875f, .75f,
                                   .625f, .5f, .375f, .25f, .125f, 0, 0));
    EXPECT_TRUE(Driver::IsFrameInteractable(app));
    // The speed applies to one fade and then returns to 10, which is why tests set it again before
    // every fade.
    EXPECT_EQ(Driver::state(app).FadeSpeed, 10);
    EXPECT_FALSE(Driver::layer(app, 1)->IsFade);
}

/// All calls that three stacked screens get, each with the number of its frame. With a fade speed
/// of 8, there are two kinds of fades:
/// - `Fade` darkens everything in eight frames. Then the screen is created or removed. After eight
///   more frames, everything is visible again and input works.
/// - `FadeLayer` only fades the screen's own layer, so input works after eight frames.
TEST_F(Screens, StackedScreensFollowTheExpectedTiming) {
    std::vector<std::string> log;
    int frame = 0;
    bool input = true;
    const auto record_frame = [&] {
        for (const std::string& what : take_calls())
            log.push_back(std::to_string(frame) + " " + what);
        // With no screen open, input counts as accepted, so the state at the start needs no entry.
        // Later entries mark changes only.
        const bool accepts_input = !Bridge::IsActive(app) || Driver::IsFrameInteractable(app);
        if (accepts_input != input)
            log.push_back(std::to_string(frame) + (accepts_input ? " input" : " no input"));
        input = accepts_input;
    };
    const auto run_until = [&](int end) {
        // Calls made between two runs are recorded here, under the number of the frame reached so
        // far. That is why requests made after frame 60 appear as 60.
        record_frame();
        while (frame < end) {
            stage.run_frames();
            ++frame;
            record_frame();
        }
    };
    const auto open = [&](int layer, ETransition trans) {
        ScreenRequest screen = plain;
        screen.layer = layer;
        screen.trans = trans;
        Bridge::SetFadeSpeed(app, 8);
        Bridge::XdGUIAdd(app, screen);
    };
    Bridge::XdGUIBegin(app, plain);
    run_until(10);
    open(1, ETransition::Fade);
    run_until(30);
    open(2, ETransition::FadeLayer);
    run_until(50);
    // Of this push, the pop and the wakeup after it, the log expects a single call, 1:WakeupEnd in
    // frame 55.
    Bridge::UiSleepPush(app, EPrefab::Menu_Base, {2});
    run_until(55);
    Bridge::UiSleepPop(app, EPrefab::Menu_Base);
    Bridge::XdGUIWakeup(app, 1);
    run_until(60);
    Bridge::SetFadeSpeed(app, 8);
    Bridge::XdGUIEndLayer(app, 2, ETransition::Fade);
    run_until(80);
    Bridge::SetFadeSpeed(app, 8);
    Bridge::XdGUIEnd(app, ETransition::FadeLayer);
    run_until(100);
    // Opening with Fade is requested in frame 10, builds the screen in 18 and returns input in 26.
    // With FadeLayer the same takes from 30 over 31 to 38. The final FadeLayer destroys both
    // screens in frame 88, and input returns at once because no screen is left.
    const std::vector<std::string> expected{
        // clang-format off
        "1 0:Initialize", "1 0:Setup", "2 0:Run",
        "10 no input", "18 1:Initialize", "18 1:Setup", "19 1:Run", "26 input",
        "30 no input", "31 2:Initialize", "31 2:Setup", "32 2:Run", "38 input",
        "55 1:WakeupEnd",
        "60 2:EndStart", "60 no input", "68 2:DestroyBegin", "68 2:DestroyEnd", "76 input",
        "80 0:EndStart", "80 1:EndStart", "80 no input", "88 0:DestroyBegin", "88 1:DestroyBegin",
        "88 0:DestroyEnd", "88 1:DestroyEnd", "88 input",
        // clang-format on
    };
    EXPECT_EQ(log, expected);
}

TEST_F(Screens, ALayerFadesOutBeforeItsScreenIsReplaced) {
    Bridge::XdGUIBegin(app, plain);
    stage.run_frames(10);
    Bridge::SetFadeSpeed(app, 2);
    ScreenRequest next = plain;
    next.layer = 0;
    next.trans = ETransition::FadeLayer;
    Bridge::XdGUIChange(app, next);
    std::vector<float> seen{layer_opacity(0)};
    for (int i = 0; i < 4; ++i) stage.run_frames(), seen.push_back(layer_opacity(0));
    // Speed 2 means steps of one half. The request itself dims the layer to .5, the next frame to
    // 0, and the new screen then appears over two frames.
    EXPECT_THAT(seen, ElementsAre(.5f, 0, .5f, 1, 1));
    Bridge::SetFadeSpeed(app, 2);
    bool ended = false;
    Bridge::XdGUIEndLayer(app, 0, ETransition::FadeLayer, [&] { ended = true; });
    // One half is left after the request and this frame brings it to 0, but the callback waits for
    // the frame after.
    stage.run_frames();
    EXPECT_FALSE(ended);
    EXPECT_TRUE(Bridge::IsEnding(app));
    stage.run_frames();
    EXPECT_TRUE(ended);
    EXPECT_FALSE(Bridge::IsEnding(app));
    EXPECT_EQ(layer_opacity(0), 1) << "the layer should be ready for the next screen";
}

TEST_F(Screens, AScreenMayReplaceItselfWhileItRuns) {
    struct Restless : Reporter {
        using Reporter::Reporter;
        void Run() override {
            // Ends the chain. Each replacement gets a phase one higher, and the first that starts
            // above 3 stays.
            if (Bridge::GetPhase(app, Layer) > 3) return;
            // Called from the very screen that it replaces, whose Run hasn't returned yet. The
            // driver therefore can't delete the object on the spot.
            Bridge::XdGUIChange(app, {.screen = EPrefab::Game01_Yobi_14,
                                      .layer = Layer,
                                      .phase = Bridge::GetPhase(app, Layer) + 1,
                                      .cname = "Restless"});
        }
    };
    add_screen<PlainView, Restless>(app, "Restless");
    Bridge::XdGUIBegin(app, {.screen = EPrefab::Game01_Yobi_14, .cname = "Restless"});
    stage.run_frames(20);
    EXPECT_EQ(Bridge::GetPhase(app, 0), 4);
    // The replaced screens must be gone, not just covered: one object is left below the layer.
    EXPECT_EQ(Driver::LayerRoot(app, 0)->children().size(), 1u);
}

TEST_F(Screens, DialogsBlockScreensAndAnswerOnce) {
    Bridge::XdGUIBegin(app, plain);
    stage.run_frames(10);
    take_calls();
    std::vector<int> answers;
    const auto ask = [&] {
        return Bridge::DialogBegin(app, EDialog::Dialog_Select2,
                                   {.text = "始めますか？", .select = {"はい", "いいえ"}},
                                   [&](int answer) { answers.push_back(answer); });
    };
    ASSERT_TRUE(ask());
    EXPECT_FALSE(ask()) << "a second dialog shouldn't open";
    // The same command is sent again after the dialog has closed. It arrives then, which shows
    // that the dialog held it back here.
    Bridge::SendCommand(app, ECommand::Back, 0, 1);
    EXPECT_TRUE(take_calls().empty()) << "the screens below a dialog should get no commands";
    stage.run_frames(12);
    stage.write_screenshot("dialog_select2");
    // The middle of the window, 140 to the left and 60 down, which is where the first choice lies.
    stage.tap(568 - 140, 320 - 60);
    stage.run_frames(3);
    EXPECT_THAT(answers, ElementsAre(0));
    EXPECT_FALSE(Bridge::IsDialogRunning(app));
    Bridge::SendCommand(app, ECommand::Back, 0, 1);
    EXPECT_THAT(take_calls(), ElementsAre("0:command 1"));
}

TEST_F(Screens, ARefusedDialogLocksNothing) {
    Bridge::XdGUIBegin(app, plain);
    stage.run_frames(10);
    Bridge::DialogBegin(app, EDialog::Dialog_Text, {.text = "開いています"});
    // This request names layer 0 but is refused, as a dialog is open already. If it locked the
    // layer before it was refused, no closing dialog would belong to that lock.
    Bridge::DialogBeginTypeMessage(app, EDialog::Dialog_Text, {.text = "断られます", .Layer = 0});
    EXPECT_TRUE(Driver::IsInteractable(app, 0));
}

TEST_F(Screens, BackKeyPressIsHandledOnce) {
    app.sys->wk.menu_soft_key_button = true;
    // Asking uses up the press, whether or not the screen can act on it. So the second question
    // finds nothing, and a press during a busy moment isn't kept for later.
    EXPECT_TRUE(Bridge::BackBtn::Run(app, true));
    EXPECT_FALSE(Bridge::BackBtn::Run(app, true));
    app.sys->wk.menu_soft_key_button = true;
    EXPECT_FALSE(Bridge::BackBtn::Run(app, false))
        << "the screen is busy, so the press should be lost";
    EXPECT_FALSE(Bridge::BackBtn::Run(app, true));
}

TEST_F(Screens, FrozenFrameCoversScreensDuringARebuild) {
    Bridge::XdGUIBegin(app, plain);
    stage.run_frames(10);
    bool acted = false;
    // The wait begins in the middle of a frame, while a screen runs. With 3 as the count, the
    // action follows in the next frame, the picture still shows in the one after, and it is gone a
    // frame later.
    on_next_run = [&] { Driver::SetNotFlipWait(app, 3, [&] { acted = true; }); };
    stage.run_frames();
    EXPECT_FALSE(acted);
    const auto is_frozen_frame_shown = [&] {
        // The frozen picture is an object of this name that exists only while it is needed, so
        // finding it is enough.
        return Driver::state(app).elements.root()->find("Not_Flip") != nullptr;
    };
    EXPECT_TRUE(is_frozen_frame_shown()) << "the object should remain until the next frame";
    stage.run_frames();
    EXPECT_TRUE(acted);
    stage.run_frames();
    EXPECT_TRUE(is_frozen_frame_shown());
    stage.run_frames();
    EXPECT_FALSE(is_frozen_frame_shown());
}

}  // namespace
