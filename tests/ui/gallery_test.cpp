/*
 * Drives a screen full of widgets with injected touches, keys and pad buttons, and checks what the
 * widgets report through the controller's `pressed` and the fields of the view. The fixture opens
 * that screen on layer 0. Tests that need another screen register it and put it on layer 0
 * instead, after which the fixture's accessors no longer fit and the test casts for itself. The
 * last test sends random input and compares counts of objects and bytes taken in the same settled
 * state.
 */
#include "ui/gallery.h"

#include <gtest/gtest.h>

#include <chrono>
#include <cmath>
#include <cstdlib>
#include <random>
#include <thread>

#include "state/game_system.h"
#include "ui/framework/bridge_dialogs.h"
#include "ui/framework/colours.h"
#include "ui/framework/driver_fades.h"
#include "ui/framework/input_focus.h"
#include "ui/framework/press_animation.h"
#include "ui/screen_stage.h"

#ifdef __SANITIZE_ADDRESS__
// Declared by hand because the sanitizer's runtime supplies the function. The sanitizer also
// replaces the allocator, so the C library's own statistics wouldn't describe this heap.
extern "C" std::size_t __sanitizer_get_current_allocated_bytes();
#else
#include <malloc.h>
#endif

namespace {

using namespace seirinki::XdGUI;

// A new stage is built for each test, so no pressed button or open dialog carries over to the
// next. `app` refers into `stage`, which therefore has to be declared first.
struct Gallery : testing::Test {
    ScreenStage stage;
    seirinki::GameLib& app = stage.app;

    Gallery() {
        // The name given here is the one that requests pass as `cname`.
        add_screen<gallery::View, gallery::Controller>(app, "Gallery");
        Bridge::XdGUIBegin(app, {.screen = EPrefab::Game01_Yobi_14, .cname = "Gallery"});
        stage.run_frames(20);  // a new screen ignores keys at first
    }
    // The cast is unchecked and holds only while layer 0 shows the gallery. The layer is looked up
    // on every call, so the result is right even after the screen has been replaced by a new
    // gallery; a reference kept from before would not be.
    gallery::Controller& controller() {
        return *static_cast<gallery::Controller*>(Driver::layer(app, 0)->Controller.get());
    }
    gallery::View& view() {
        return *static_cast<gallery::View*>(Driver::layer(app, 0)->View.get());
    }
};

TEST_F(Gallery, WorksByTouch) {
    stage.tap(105, 532);
    EXPECT_EQ(controller().pressed, 0);
    // The first button opens a question, which needs some frames to appear before it can be
    // photographed and answered.
    stage.run_frames(12);
    stage.write_screenshot("gallery_question");
    stage.tap(708, 260);  // the button for no
    // The question has to be gone before the next tap, which is meant for the gallery under it.
    stage.run_frames(8);
    stage.tap(455, 532);
    EXPECT_EQ(controller().pressed, 2)
        << "a grey button should react, so that the screen can say why it is grey";
    // This is the soft button, which reports 100 instead of a small index.
    stage.tap(450, 316);
    EXPECT_EQ(controller().pressed, 100);
    stage.tap(900, 380);
    EXPECT_EQ(view().selected, 3);
    stage.tap(250, 386);  // on the slider's rail
    EXPECT_GT(view().slider.scroll_posi_old(), 0.7f);
}

TEST_F(Gallery, WorksByKeyAndPad) {
    stage.press(rt::Key::down);
    EXPECT_EQ(InputFocus::Focused(app), view().buttons[0].get())
        << "the first key should only show the cursor";
    stage.press(rt::Key::down);
    EXPECT_EQ(InputFocus::Focused(app), view().buttons[1].get());
    stage.write_screenshot("gallery_by_key");
    // The cursor goes from the second button to the third, the grey one, which reacts to the pad
    // as it does to a finger.
    stage.press(rt::PadButton::down);
    stage.press(rt::PadButton::south);
    EXPECT_EQ(controller().pressed, 2);
    // The soft button reacts to its own key, wherever the cursor is.
    stage.press(rt::Key::x);
    EXPECT_EQ(controller().pressed, 100);
    stage.press(rt::PadButton::right);
    EXPECT_EQ(InputFocus::Focused(app), view().list.get());
    // Twelve steps lead to entry 12. Within the list, right then skips ten entries: 12 + 10 = 22.
    for (int i = 0; i < 12; ++i) stage.press(rt::PadButton::down);
    EXPECT_EQ(view().selected, 12);
    stage.press(rt::Key::right);
    EXPECT_EQ(view().selected, 22);
    stage.write_screenshot("gallery_list");
    // Left always has a way out of the list here: it leads to the first button, although the pad
    // had gone down to the third.
    stage.press(rt::Key::left);
    EXPECT_EQ(InputFocus::Focused(app), view().buttons[0].get());
    stage.press(rt::Key::enter);
    // The dialog must be open and ready for keys before enter can answer it.
    stage.run_frames(20);
    EXPECT_TRUE(Bridge::IsDialogRunning(app));
    stage.press(rt::Key::enter);
    stage.run_frames(8);
    EXPECT_FALSE(Bridge::IsDialogRunning(app));
    EXPECT_EQ(InputFocus::Focused(app), view().buttons[0].get())
        << "the focus should be back after the dialog";
}

/// One hand holds things on the screen while the other opens a page over them.
TEST_F(Gallery, CoveredWidgetsAreReleased) {
    using rt::TouchPhase;
    // The finger's number travels in `code`, which keeps the two touches apart.
    const auto touch = [&](int finger, TouchPhase phase, rt::Vec2 at) {
        stage.send_event(
            {.kind = rt::DeviceEvent::Kind::touch, .code = finger, .phase = phase, .position = at});
    };
    touch(0, TouchPhase::began, {450, 316});
    touch(1, TouchPhase::began, {900, 380});
    // Moving by 100 units is enough for the list to treat the touch as a drag and not as a tap.
    touch(1, TouchPhase::moved, {900, 480});
    EXPECT_TRUE(view().list->Snap->IsDrag());
    EXPECT_LT(view().soft.Root()->scale().x, 1);
    // The layer falls asleep with both fingers still down, and they leave while it sleeps. The
    // widgets therefore can't count on seeing the end of the touch; without a release of their
    // own, the list would wake up dragging and the button shrunken.
    Bridge::XdGUISleep(app, 0);
    for (const int finger : {0, 1}) touch(finger, TouchPhase::ended, {900, 480});
    Bridge::XdGUIWakeup(app, 0);
    stage.run_frames();
    EXPECT_FALSE(view().list->Snap->IsDrag());
    EXPECT_EQ(view().soft.Root()->scale().x, 1);
    // Letting go in this way must not count as a press, or the soft button's 100 would be here.
    EXPECT_EQ(controller().pressed, -1);
}

TEST_F(Gallery, ShopPanelsAreComplete) {
    add_screen<gallery::PanelView, gallery::PanelController>(app, "Panels");
    Bridge::XdGUIChange(app, {.screen = EPrefab::Game01_Yobi_32, .layer = 0, .cname = "Panels"});
    stage.run_frames(3);
    stage.write_screenshot("gallery_panels");
    const rt::Object& screen = *Driver::layer(app, 0)->Obj;
    // The index of paths belongs to the root object of the screen, so one check covers the whole
    // template.
    EXPECT_TRUE(screen.get<rt::ui::PathIndex>()->missing.empty());
}

TEST_F(Gallery, SpecialWidgetsWork) {
    add_screen<gallery::SpecialView, gallery::SpecialController>(app, "Rare");
    Bridge::XdGUIChange(app, {.screen = EPrefab::Game01_Yobi_58, .layer = 0, .cname = "Rare"});
    stage.run_frames(12);
    // The fixture's `view()` would cast to the wrong type here, since layer 0 now holds another
    // screen.
    const auto& rare = *static_cast<gallery::SpecialView*>(Driver::layer(app, 0)->View.get());
    EXPECT_TRUE(Driver::layer(app, 0)->Obj->get<rt::ui::PathIndex>()->missing.empty());
    stage.tap(300, 528);
    EXPECT_EQ(rare.mode, 1);
    stage.tap(210, 400);
    EXPECT_EQ(rare.cup, 1);
    stage.tap(404, 270);
    EXPECT_EQ(rare.page, 1);
    // Pages and strip positions are counted differently: page 1 has the strip at index 2.
    EXPECT_EQ(rare.strip->m_Index, 2);
    stage.write_screenshot("gallery_rare");

    // The first key shows the cursor on the arrow that the finger has pressed.
    for (int i = 0; i < 3; ++i) stage.press(rt::Key::up);
    // One of the three key presses only showed the cursor. The other two moved it up to the widget
    // for the mode, which goes on from 1 to 2.
    stage.press(rt::PadButton::south);
    EXPECT_EQ(rare.mode, 2);
    stage.press(rt::Key::down);
    stage.press(rt::Key::enter);
    EXPECT_EQ(rare.cup, 2);
    stage.press(rt::PadButton::down);
    stage.press(rt::PadButton::south);
    EXPECT_EQ(rare.page, 2);
    // Page 2 is as far as the strip goes, so it must report its end.
    EXPECT_TRUE(rare.strip->IsBottom());
    stage.write_screenshot("gallery_rare_by_pad");
}

TEST_F(Gallery, ItemStripStopsAtWholeItems) {
    add_screen<gallery::SpecialView, gallery::SpecialController>(app, "Rare");
    Bridge::XdGUIChange(app, {.screen = EPrefab::Game01_Yobi_58, .layer = 0, .cname = "Rare"});
    stage.run_frames(12);
    SnapScroll& strip =
        *static_cast<gallery::SpecialView*>(Driver::layer(app, 0)->View.get())->strip;
    // The strip moves sideways, so only x varies and y stays on the strip.
    const auto touch = [&](rt::TouchPhase phase, float x) {
        stage.send_event(
            {.kind = rt::DeviceEvent::Kind::touch, .phase = phase, .position = {x, 90}});
    };
    touch(rt::TouchPhase::began, 600);
    // Twelve events from 600 down to 380, with a frame after each, so that the strip sees a steady
    // movement and not one jump.
    for (float x = 600; x >= 380; x -= 20) touch(rt::TouchPhase::moved, x);
    EXPECT_TRUE(strip.IsDrag());
    // The strip stops under the resting finger.
    for (int i = 0; i < 20; ++i) touch(rt::TouchPhase::moved, 380);
    // Lifting the finger only after the pause means that the strip has no speed left to carry it
    // on. What moves it afterwards is the snapping that this test is about.
    touch(rt::TouchPhase::ended, 380);
    stage.run_frames(90);
    EXPECT_EQ(strip.m_Index, 1);
    EXPECT_FLOAT_EQ(strip.ScrollPos(), 0.25f)
        << "the item strip should stop exactly at one of its four positions";
    // The index names an item, while the scroll position ends where the last items are in view.
    // Index 7 is therefore kept as it is, with the strip at its end.
    strip.SetIndex(7);
    EXPECT_EQ(strip.m_Index, 7) << "an item that is already in view should be selectable";
    EXPECT_TRUE(strip.IsBottom());
}

TEST_F(Gallery, HeldButtonsRepeatFasterAndFaster) {
    auto* held = view().buttons[0]->Root()->get<ButtonAnimePushMove>();
    // The flag is set directly and no frames are run, so each call of `IsButtonPressed` below
    // stands for one frame of holding.
    held->isPointerDown = true;
    std::vector<int> pauses;
    // `frames` counts the calls since the last press. It is reset to 0 because the loop's
    // increment makes it 1 for the next call; a pause of 11 thus means that the eleventh call
    // reported a press.
    for (int frames = 1; pauses.size() < 24; ++frames) {
        if (!view().buttons[0]->IsButtonPressed()) continue;
        pauses.push_back(std::exchange(frames, 0));
    }
    // The number of pauses comes first, then their length: 6 of 11 frames, 7 of 7, 8 of 4 and 3 of
    // 2. That makes the 24 presses for which the loop waits.
    std::vector<int> expected(6, 11);
    expected.insert(expected.end(), 7, 7);
    expected.insert(expected.end(), 8, 4);
    expected.insert(expected.end(), 3, 2);
    EXPECT_EQ(pauses, expected);
}

TEST_F(Gallery, SoftButtonsFollowFingerAndKey) {
    UiSoftButton& soft = view().soft;
    int pressed = 0;
    // Replaces the button's action, so presses are counted here and no longer reach the
    // controller's `pressed`.
    soft.OnClickAction = [&] { ++pressed; };
    const auto touch = [&](rt::TouchPhase phase, float y) {
        stage.send_event(
            {.kind = rt::DeviceEvent::Kind::touch, .phase = phase, .position = {450, y}});
    };
    touch(rt::TouchPhase::began, 316);
    EXPECT_FLOAT_EQ(soft.Root()->scale().x, 0.9f);
    // At y = 200 the finger is off the button, which grows back at once although the finger is
    // still down.
    touch(rt::TouchPhase::moved, 200);
    EXPECT_FLOAT_EQ(soft.Root()->scale().x, 1);
    touch(rt::TouchPhase::ended, 200);
    EXPECT_EQ(pressed, 0) << "a finger that has left the button shouldn't press it";
    // Measured while the button has its full size, since the box of a held button would be
    // smaller.
    const rt::Rect seen = rt::ui::box_of(*soft.Root()).screen_rect(*Driver::Camera(app));
    // The finger lands one unit inside the left edge and stays for five frames. By the time it
    // lifts, the button has shrunk away from under it.
    stage.tap(seen.x + 1, 316, 5);
    EXPECT_EQ(pressed, 1) << "a button that shrinks should still react at its edge";
    soft.SetGrayDown(true);
    stage.tap(450, 316);
    EXPECT_EQ(pressed, 2) << "a grey button should react, because the screen decides what happens";
    // This takes the button away from fingers only. Its key still works, as the last check shows.
    soft.SetActive(false);
    stage.tap(450, 316);
    EXPECT_EQ(pressed, 2);
    stage.press(rt::Key::x);
    EXPECT_EQ(pressed, 3);
}

/// Returns how bright a colour looks.
float luminance(const rt::Colour& colour) {
    const auto linear = [](float value) { return std::pow(value, 2.2f); };
    // The 0.05 is part of the usual contrast formula and is added here, so that callers can divide
    // two results directly. White gives 1.05 and black 0.05, a contrast of 21.
    return 0.05f + 0.2126f * linear(colour.r) + 0.7152f * linear(colour.g) +
           0.0722f * linear(colour.b);
}

/// The letters on grey buttons have enough contrast, and so have the colours for values that other
/// equipment would raise or lower.
TEST_F(Gallery, LettersHaveEnoughContrast) {
    constexpr float kReadable = 4.5f;
    const rt::Rect place =
        rt::ui::box_of(*view().buttons[2]->Root()).screen_rect(*Driver::Camera(app));
    const rt::Image seen = stage.machine->capture();
    // Stays 14 pixels away from both ends of the button, hence 28 less than its width, so that its
    // border isn't measured.
    const int left = static_cast<int>(place.x) + 14, right = left + static_cast<int>(place.w) - 28;
    // Boxes are measured from the bottom of the screen, while the rows of the image start at the
    // top.
    const int middle = seen.height - static_cast<int>(place.y + place.h / 2);
    const auto luminance_at = [&](int x, int y) {
        const rt::Rgba8 pixel = seen.at(x, y);
        return luminance({static_cast<float>(pixel.r) / 255, static_cast<float>(pixel.g) / 255,
                          static_cast<float>(pixel.b) / 255, 1});
    };
    // Relies on the leftmost point of the measured strip being free of letters.
    const float background = luminance_at(left, middle);
    float letters = background;
    // Strokes are blended with the background at their edges, so the brightest pixel in these 16
    // rows is taken as the colour of the letters. This works only for letters that are lighter
    // than the button.
    for (int y = middle - 8; y < middle + 8; ++y) {
        for (int x = left; x < right; ++x) letters = std::max(letters, luminance_at(x, y));
    }
    EXPECT_GT(letters / background, kReadable);
    EXPECT_GT(luminance(Bridge::COLOR_BETTER) / background, kReadable);
    EXPECT_GT(luminance(Bridge::COLOR_WORSE) / background, kReadable);
}

/// Screens fill the area in which the game is drawn: the middle of wide windows.
TEST(Windows, OfAnyShapeShowWholeScreens) {
    struct Case {
        int width, height;
        rt::Rect screen;
    };
    // The expected areas keep the 1136 × 640 shape and are centred. At 1280 wide the height is
    // 1280 × 640 / 1136 ≈ 721, at 1600 × 720 the width is 720 × 1136 / 640 = 1278 with (1600 −
    // 1278) / 2 = 161 on each side, and at 600 wide the height is 338 with 231 above and below.
    for (const Case& window :
         {Case{1280, 800, {0, 40, 1280, 721}}, Case{1600, 720, {161, 0, 1278, 720}},
          Case{600, 800, {0, 231, 600, 338}}}) {
        // The window's size is fixed when a stage is built, so each case needs its own. This is
        // why the test does without the fixture.
        ScreenStage stage(window.width, window.height);
        add_screen<gallery::PanelView, gallery::PanelController>(stage.app, "Panels");
        Bridge::XdGUIBegin(stage.app, {.screen = EPrefab::Game01_Yobi_32, .cname = "Panels"});
        stage.run_frames(3);
        stage.write_screenshot("window_" + std::to_string(window.width));
        rt::ui::Box& screen = *Driver::layer(stage.app, 0)->Obj->get<rt::ui::Box>();
        const rt::Rect seen = screen.screen_rect(*Driver::Camera(stage.app));
        EXPECT_NEAR(seen.x, window.screen.x, 1) << window.width;
        EXPECT_NEAR(seen.y, window.screen.y, 1) << window.width;
        EXPECT_NEAR(seen.w, window.screen.w, 1) << window.width;
        EXPECT_NEAR(seen.h, window.screen.h, 1) << window.width;
    }
}

/// Returns random presses and releases of places, keys and buttons, including the back key.
std::vector<rt::DeviceEvent> random_events(std::mt19937& random, seirinki::GameLib& app) {
    using Kind = rt::DeviceEvent::Kind;
    const auto pick = [&](int count) { return static_cast<int>(random() % count); };
    const rt::Vec2 place(pick(1136), pick(640));
    // Drawn without regard to what is held, so releases without a press and repeated presses occur
    // too.
    const bool down = pick(2) == 0;
    // Two of the five outcomes, 3 and 4, fall to `default`, which makes touches twice as frequent
    // as each of the others.
    switch (pick(5)) {
        case 0: {
            constexpr rt::Key kKeys[] = {rt::Key::up,    rt::Key::down,  rt::Key::left,
                                         rt::Key::right, rt::Key::enter, rt::Key::escape,
                                         rt::Key::x,     rt::Key::q};
            return {{.kind = Kind::key, .code = static_cast<int>(kKeys[pick(8)]), .down = down}};
        }
        case 1:
            return {{.kind = Kind::pad_button, .code = pick(14), .down = down}};
        case 2:
            // The back key isn't a device event here but a flag in the game's state, so the list
            // of events stays empty.
            app.sys->wk.menu_soft_key_button = true;
            return {};
        default: {
            constexpr rt::TouchPhase kPhases[] = {rt::TouchPhase::began, rt::TouchPhase::moved,
                                                  rt::TouchPhase::ended};
            // Two fingers and phases in random order: a touch may move or end without having
            // begun.
            const int finger = pick(2);
            return {{.kind = Kind::touch,
                     .code = finger,
                     .phase = kPhases[pick(3)],
                     .position = place}};
        }
    }
}

// Counts what is allocated at the moment. Blocks that were freed but are still kept by the
// allocator don't count, so the figure can fall again.
std::size_t heap_in_use() {
#ifdef __SANITIZE_ADDRESS__
    return __sanitizer_get_current_allocated_bytes();
#else
    return mallinfo2().uordblks;
#endif
}

/// Sends random events. The number of objects and the memory in use must not grow.
/// SOAK_EVENTS=50000 makes this a long test.
TEST_F(Gallery, BearsWhateverPlayersDo) {
    const char* asked = std::getenv("SOAK_EVENTS");
    const int count = asked ? std::atoi(asked) : 1500;
    const ScreenRequest gallery_request{
        .screen = EPrefab::Game01_Yobi_14, .layer = 0, .cname = "Gallery"};
    // The fixed seed lets a failure be repeated.
    std::mt19937 random(7);
    const auto run_undrawn = [&](int frames) {
        for (int i = 0; i < frames; ++i) stage.run_undrawn({});
    };
    // Brings the same screen into the same state, whatever happened before, and counts its objects
    // and memory.
    const auto settle = [&] {
        // Keys and fingers that are still down would go on acting on the screens during the
        // following frames, so they are released before anything is closed.
        stage.machine->devices.release_all();
        run_undrawn(1);
        Bridge::DialogEnd(app, 1);
        run_undrawn(60);
        // Starts at 1 because layer 0 isn't closed but gets a new gallery in the next step, which
        // also resets its selection and scrolling.
        for (int layer = 1; layer < LAYER_MAX; ++layer) Bridge::XdGUIEndLayer(app, layer);
        Bridge::XdGUIChange(app, gallery_request);
        // Old screens may still be fading out, and their objects would be counted.
        run_undrawn(60);
        std::size_t objects = 0;
        for (rt::Object* root : stage.machine->scene.roots()) objects += root->tree().size();
        return std::pair(objects, heap_in_use());
    };
    std::pair<std::size_t, std::size_t> early;
    for (int i = 0; i < count; ++i) {
        // Each of the three actions has a chance of 1 in 400 per round, so about four of each
        // happen in 1500 rounds. Random input follows in every round, also while a screen is
        // fading.
        const auto act = random() % 400;
        ScreenRequest screen = gallery_request;
        if (act == 0) {
            screen.trans = ETransition::FadeLayer;
            Bridge::XdGUIChange(app, screen);
        }
        if (act == 1) {
            screen.layer = -1;
            Bridge::XdGUIAdd(app, screen);
        }
        // Also happens when nothing is open on layer 1, which has to be harmless.
        if (act == 2) Bridge::XdGUIEndLayer(app, 1, ETransition::Fade);
        stage.run_undrawn(random_events(random, app));
        // With 1500 rounds this is measured at round 500 and not at the start, so that what is
        // loaded once and then kept is part of both measurements.
        if (i == count / 3) early = settle();
    }
    constexpr std::size_t kToleratedBytes = 100'000;
    auto late = settle();
    // On a busy machine, the graphics driver may still be storing what it compiled before, so
    // memory is measured again.
    for (int again = 0; again < 5 && late.second > early.second + kToleratedBytes; ++again) {
        // Only the bytes get up to five more chances. The number of objects doesn't depend on the
        // driver and has to be right whenever the loop ends.
        std::this_thread::sleep_for(std::chrono::milliseconds(500));
        late = settle();
    }
    EXPECT_EQ(late.first, early.first) << "the number of objects shouldn't grow";
    EXPECT_LE(late.second, early.second + kToleratedBytes)
        << "the number of bytes in use shouldn't grow";
    RecordProperty("bytes_early", std::to_string(early.second));
    RecordProperty("bytes_late", std::to_string(late.second));
    EXPECT_TRUE(Driver::IsFrameInteractable(app));
    EXPECT_TRUE(Driver::IsInteractable(app, 0)) << "the layer should accept input";
    // The same tap selects entry 3 on a fresh gallery, so the screen behaves like a new one after
    // all the random input.
    stage.tap(900, 380);
    EXPECT_EQ(view().selected, 3) << "the screen should still react";
}

}  // namespace
