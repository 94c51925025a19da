#include <gtest/gtest.h>

#include <functional>
#include <memory>
#include <random>

#include "input/cursor.h"
#include "input/drag.h"
#include "input/frame.h"
#include "input/keys.h"
#include "input/masks.h"
#include "input/pad.h"
#include "runtime/devices.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

using Event = rt::DeviceEvent;

/// Feeds device events into whole frames; `draw` registers what the screen shows.
class Input : public testing::Test {
  protected:
    Input() {
        sys->devices = &devices;
        gpad_btn_data_init(app);
        frame(12);  // what was pressed before the first picture doesn't count
    }

    void frame(int count = 1) {
        for (int i = 0; i < count; ++i) {
            input_before_drawing(app, 1.0F / 60, false);
            input_drawing_starts(app);
            if (draw) draw();
            input_after_drawing(app);
            devices.begin_frame();
        }
    }

    void mouse(bool down, int x, int y) {
        devices.feed({Event::Kind::pointer, 0, false, rt::TouchPhase::none, at(x, y)});
        devices.feed({Event::Kind::mouse_button, 0, down, rt::TouchPhase::none, at(x, y)});
    }
    void finger(int slot, rt::TouchPhase phase, int x, int y) {
        devices.feed({Event::Kind::touch, slot, phase != rt::TouchPhase::ended, phase, at(x, y)});
    }
    void key(rt::Key key, bool down) {
        devices.feed({Event::Kind::key, static_cast<int>(key), down});
    }
    void pad(rt::PadButton button, bool down) {
        devices.feed({Event::Kind::pad_button, static_cast<int>(button), down});
    }
    static rt::Vec2 at(int x, int y) { return {x, 640 - y}; }

    std::unique_ptr<gameSystem> sys = std::make_unique<gameSystem>();
    GameLib& app = sys->gameLibWork;
    rt::Devices devices;
    std::function<void()> draw;
};

constexpr std::int64_t bit(int key) { return std::int64_t{1} << key; }

TEST_F(Input, ATapTriggersItsKeyInExactlyOneFrame) {
    draw = [&] { sys_key_req(app, KEY_DIR_0, 100, 100, 80, 40); };
    frame();
    mouse(true, 120, 120);
    frame();
    EXPECT_TRUE(app.joy & bit(KEY_DIR_0));
    EXPECT_TRUE(app.joyNowTrg & bit(KEY_DIR_0));
    EXPECT_TRUE(IsKeyOshikomi(app, KEY_DIR_0));
    EXPECT_FALSE(app.joyTrg);
    frame(3);
    mouse(false, 120, 120);
    frame();
    EXPECT_TRUE(app.joyTrg & bit(KEY_DIR_0));
    frame();
    EXPECT_FALSE(app.joy | app.joyTrg);
}

TEST_F(Input, AClickShorterThanAFrameIsATapAlsoBesideATouchscreen) {
    devices.feed({Event::Kind::plugged, Event::touchscreen, true});
    draw = [&] { sys_key_req(app, KEY_DIR_SELECT, 0, 0, 1136, 640); };
    frame();
    mouse(true, 50, 50);
    mouse(false, 50, 50);
    frame(2);
    EXPECT_TRUE(app.joyTrg & kSelect);
}

TEST_F(Input, SlidingOffReleasesAndIsNoTap) {
    draw = [&] {
        sys_key_req(app, KEY_DIR_0, 100, 100, 80, 40);
        sys_key_req(app, KEY_DIR_1, 200, 100, 80, 40);
    };
    struct Case {
        const char* where;
        int x, y;
    };
    for (const Case& to : {Case{"beside all keys", 600, 400}, Case{"onto another key", 240, 120}}) {
        SCOPED_TRACE(to.where);
        frame();
        finger(0, rt::TouchPhase::began, 120, 120);
        frame(2);
        finger(0, rt::TouchPhase::moved, to.x, to.y);
        frame(2);
        finger(0, rt::TouchPhase::ended, to.x, to.y);
        frame();
        EXPECT_FALSE(app.joyTrg);
        frame();
        EXPECT_FALSE(app.joy);
    }
}

TEST_F(Input, AFingerWhoseEndGotLostLetsGo) {
    draw = [&] { sys_key_req(app, KEY_DIR_0, 100, 100, 80, 40); };
    frame();
    finger(0, rt::TouchPhase::began, 120, 120);
    frame(2);
    EXPECT_TRUE(app.joy);
    devices = rt::Devices();  // the touchscreen forgot about it
    frame(2);
    EXPECT_FALSE(app.joy);
    finger(0, rt::TouchPhase::began, 120, 120);
    frame();
    EXPECT_TRUE(app.joyNowTrg);
}

TEST_F(Input, TwoFingersHoldTwoKeysEachForItself) {
    draw = [&] {
        sys_key_req(app, KEY_DIR_0, 100, 100, 80, 40);
        sys_key_req(app, KEY_DIR_1, 200, 100, 80, 40);
    };
    frame();
    finger(0, rt::TouchPhase::began, 120, 120);
    finger(1, rt::TouchPhase::began, 220, 120);
    frame(2);
    EXPECT_EQ(app.joy, bit(KEY_DIR_0) | bit(KEY_DIR_1));
    finger(1, rt::TouchPhase::ended, 220, 120);
    frame();
    EXPECT_EQ(app.joyTrg, bit(KEY_DIR_1));
    frame();
    EXPECT_EQ(app.joy, bit(KEY_DIR_0));
}

TEST_F(Input, AKeyThatIsNotDrawnAgainLetsGo) {
    bool shown = true;
    draw = [&] {
        if (shown) sys_key_req(app, KEY_DIR_0, 100, 100, 80, 40);
    };
    frame();
    mouse(true, 120, 120);
    frame(2);
    EXPECT_TRUE(app.joy);
    shown = false;
    frame(2);
    EXPECT_FALSE(app.joy);
    mouse(false, 120, 120);
    frame();
    EXPECT_FALSE(app.joyTrg);
}

TEST_F(Input, TheVirtualPadGivesEightDirectionsFromItsMiddle) {
    draw = [&] { sys_key_req(app, KEY_DIR_MOVE, 100, 300, 200, 200, KEY_ON_PROC_ANA); };
    frame();
    struct Case {
        int dx, dy;
        std::int64_t keys;
    };
    finger(0, rt::TouchPhase::began, 200, 400);
    frame();
    for (const Case& c :
         {Case{60, 0, kRight}, Case{50, 50, kRight | kDown}, Case{0, 60, kDown},
          Case{-50, 50, kDown | kLeft}, Case{-60, 0, kLeft}, Case{-50, -50, kLeft | kUp},
          Case{0, -60, kUp}, Case{50, -50, kUp | kRight}}) {
        finger(0, rt::TouchPhase::moved, 200 + c.dx, 400 + c.dy);
        frame();
        EXPECT_EQ(app.joy & kDirections, c.keys) << c.dx << ", " << c.dy;
    }
    finger(0, rt::TouchPhase::ended, 250, 350);
    frame(2);
    EXPECT_EQ(app.joy, 0);
}

/// Three rows of two items each, with a key of their own for every item.
class Menu : public Input {
  protected:
    Menu() {
        draw = [&] {
            for (int item = 0; item < 6; ++item) {
                sys_key_req_num_tag(app, item, 1);
                sys_key_req(app, KEY_DIR_0 + item, 100 + item % 2 * 200, 100 + item / 2 * 60, 180,
                            50);
            }
        };
        frame(2);
    }

    template <class Press>
    void reaches_every_item(Press press) {
        // The first button only shows the cursor.
        const std::array<int, 6> order{1, 3, 2, 4, 5, 5};
        const std::array<int, 5> moves{1, 2, 3, 2, 1};  // right, down, left, down, right
        for (int i = 0; i < 5; ++i) {
            press(moves[i], true);
            frame(2);
            press(moves[i], false);
            frame(2);
            EXPECT_EQ(app.selNum, order[i]);
            press(4, true);
            frame();
            EXPECT_EQ(app.joyTrg, bit(KEY_DIR_0 + order[i]));
            press(4, false);
            frame();
            EXPECT_EQ(app.joyTrg, 0);
        }
    }
};

TEST_F(Menu, IsWalkedAndChosenByKeyboardAlone) {
    constexpr std::array keys{rt::Key::up, rt::Key::right, rt::Key::down, rt::Key::left,
                              rt::Key::enter};
    reaches_every_item([&](int i, bool down) { key(keys[i], down); });
}

TEST_F(Menu, IsWalkedAndChosenByPadAlone) {
    devices.feed({Event::Kind::plugged, Event::pad, true});
    constexpr std::array buttons{rt::PadButton::up, rt::PadButton::right, rt::PadButton::down,
                                 rt::PadButton::left, rt::PadButton::south};
    reaches_every_item([&](int i, bool down) { pad(buttons[i], down); });
}

TEST_F(Menu, AHeldDirectionRepeatsInItsRhythm) {
    std::vector<int> moved;
    key(rt::Key::down, true);
    for (int i = 0, before = app.selNum; i < 30; ++i) {
        frame();
        if (app.selNum != before) moved.push_back(i);
        before = app.selNum;
    }
    EXPECT_EQ(moved, (std::vector{0, 12, 20, 28}));
}

TEST_F(Menu, PullingThePadsPlugLeavesNoKeyStuck) {
    devices.feed({Event::Kind::plugged, Event::pad, true});
    pad(rt::PadButton::down, true);
    frame(3);
    EXPECT_TRUE(app.joy & kDown);
    devices.feed({Event::Kind::plugged, Event::pad, false});
    frame(2);
    EXPECT_FALSE(app.joy);
}

TEST_F(Menu, ARowWithTenItemsWrapsToItsFirst) {
    draw = [&] {
        for (int item = 0; item < 10; ++item) {
            sys_key_req_num_tag(app, item, 1);
            sys_key_req(app, KEY_DIR_0 + item, 100 + item * 100, 100, 90, 50);
        }
    };
    frame();
    check_dem_key_csr_pos_set(app, 9, -1);
    frame(2);
    key(rt::Key::right, true);
    frame();
    EXPECT_EQ(app.selNum, 0);
}

TEST_F(Input, TheBackKeyAnswersTheSoftKeyThatSaysSoAndElseAsksToLeave) {
    _setSoftLabel(app, 0, "戻る", 2);
    frame();
    key(rt::Key::escape, true);
    frame();
    EXPECT_EQ(app.joyTrg, kSoft1);
    key(rt::Key::escape, false);
    frame(20);

    _setSoftLabel(app, 0, "", 0);
    sys->back_enable_flg = 1;
    frame();
    key(rt::Key::escape, true);
    frame();
    EXPECT_EQ(app.game_end_flg, 1);
}

/// Fifty rows, of which five are visible.
class List : public Input {
  protected:
    List() {
        drag_button_init(app, 0, true, 400, 60, 50, 5, 1, 20);
        draw = [&] {
            drag_area_set(app, 0, {100, 100, 400, 300}, {100, 100, 400, 300});
            drag_area_set_cells(app, 0, {0, 0, 400, 60}, 5, 1, 400, 60);
            tapped = std::max(tapped, drag_button_ctrl(app, 0, first, cursor, true, 6));
        };
        frame(8);
    }
    void flick_up() {
        finger(0, rt::TouchPhase::began, 300, 350);
        frame();
        finger(0, rt::TouchPhase::moved, 300, 290);
        frame();
        finger(0, rt::TouchPhase::moved, 300, 230);
        frame();
        finger(0, rt::TouchPhase::ended, 300, 230);
        frame();
    }
    int first = 20, cursor = 20, tapped = -1;
};

TEST_F(List, FlicksGlidesAndRestsOnAWholeRow) {
    flick_up();
    const int when_let_go = first;
    EXPECT_TRUE(drag_button_stat_chk(app, 0));
    frame(60);
    EXPECT_FALSE(drag_button_stat_chk(app, 0));
    EXPECT_EQ(drag_button_offset(app, 0), 0);
    EXPECT_GT(first, when_let_go);
    EXPECT_GE(cursor, first);
    EXPECT_EQ(tapped, -1);
}

TEST_F(List, ATapStopsTheGlideAndOpensNothing) {
    flick_up();
    frame();
    finger(0, rt::TouchPhase::began, 300, 200);
    frame();
    finger(0, rt::TouchPhase::ended, 300, 200);
    frame(40);
    EXPECT_EQ(tapped, -1);
    EXPECT_FALSE(drag_button_stat_chk(app, 0));

    finger(0, rt::TouchPhase::began, 300, 200);
    frame();
    finger(0, rt::TouchPhase::ended, 300, 200);
    frame(2);
    EXPECT_EQ(tapped, 1);
}

TEST_F(List, StopsAtBothEnds) {
    for (const int direction : {1, -1}) {
        for (int i = 0; i < 40; ++i) {
            finger(0, rt::TouchPhase::began, 300, 250);
            frame();
            finger(0, rt::TouchPhase::moved, 300, 250 + direction * 140);
            frame();
            finger(0, rt::TouchPhase::ended, 300, 250 + direction * 140);
            frame(20);
        }
        EXPECT_EQ(first, direction > 0 ? 0 : 45);
    }
}

TEST_F(Menu, RandomEventsLeaveAllMasksAtRest) {
    std::mt19937 random(7);
    const auto pick = [&](int below) { return static_cast<int>(random() % below); };
    for (int i = 0; i < 100'000; ++i) {
        const int x = pick(1136), y = pick(640);
        switch (pick(6)) {
            case 0:
                mouse(pick(2), x, y);
                break;
            case 1:
                finger(pick(30), static_cast<rt::TouchPhase>(1 + pick(5)), x, y);
                break;
            case 2:
                key(static_cast<rt::Key>(pick(static_cast<int>(rt::Key::count))), pick(2));
                break;
            case 3:
                pad(static_cast<rt::PadButton>(pick(static_cast<int>(rt::PadButton::count))),
                    pick(2));
                break;
            case 4:
                devices.feed({Event::Kind::stick,
                              0,
                              false,
                              rt::TouchPhase::none,
                              {pick(201) / 100.0F - 1, pick(201) / 100.0F - 1}});
                break;
            default:
                frame();
        }
    }
    devices.release_all();
    frame(20);
    EXPECT_EQ(app.joy | app.joyTrg | app.joyNowTrg | app.joyAdd, 0);
}

}  // namespace
}  // namespace seirinki
