#include <gtest/gtest.h>

#include <functional>
#include <random>
#include <vector>

#include "common/notify.h"
#include "input/cursor.h"
#include "input/drag.h"
#include "input/key_masks.h"
#include "input/keys.h"
#include "menu/notices.h"
#include "support/whole_game.h"

namespace seirinki {
namespace {

using rt::TouchPhase;

/// Runs the game's real frames; `draw` registers the buttons that the screen shows.
class Input : public testing::Test, protected Game {
  protected:
    Input() {
        play([this] {
            if (draw) draw();
        });
        frames(20);  // input before the first picture doesn't count
    }

    std::function<void()> draw;
};

constexpr std::int64_t bit(int key) { return std::int64_t{1} << key; }

TEST_F(Input, ATapTriggersItsKeyInExactlyOneFrame) {
    draw = [&] { sys_key_req(app, KEY_DIR_0, 100, 100, 80, 40); };
    frames();
    mouse(true, 120, 120);
    frames();
    EXPECT_TRUE(app.joy & bit(KEY_DIR_0));
    EXPECT_TRUE(app.joyNowTrg & bit(KEY_DIR_0));
    EXPECT_TRUE(IsKeyOshikomi(app, KEY_DIR_0));
    EXPECT_FALSE(app.joyTrg);
    frames(3);
    mouse(false, 120, 120);
    frames();
    EXPECT_TRUE(app.joyTrg & bit(KEY_DIR_0));
    frames();
    EXPECT_FALSE(app.joy | app.joyTrg);
}

TEST_F(Input, AKeyThatTheGameDoesNotKnowIsNoneOfItsButtons) {
    press(rt::Key::none);
    EXPECT_EQ(app.sys->gpad_btn_on_cnt, 0);
    press(rt::Key::z);
    EXPECT_GT(app.sys->gpad_btn_on_cnt, 0);
    press(rt::PadButton::south);
    press(rt::Key::none);
    EXPECT_TRUE(app.sys->devices->uses_gamepad())
        << "after a volume key, the game should still treat the gamepad as the device in use";
}

TEST_F(Input, WhateverShowsThatANoticeWasSeenDoesNothingElse) {
    int chosen = 0;
    draw = [&] {
        sys_key_req(app, KEY_DIR_0, 100, 100, 80, 40);
        chosen += app.joyTrg != 0;
    };
    const std::function<void()> ways[] = {[&] { click(120, 120); }, [&] { press(rt::Key::enter); },
                                          [&] { press(rt::PadButton::south); }};
    for (const auto& press_something : ways) {
        notify_req(app, "荷物がいっぱいです", "", true);
        frames(300);
        ASSERT_TRUE(can_dismiss_notice(app));
        press_something();
        frames(30);
        EXPECT_EQ(app.sys->notices.step, NoticeQueue::Step::idle);
        EXPECT_EQ(chosen, 0);
    }
    click(120, 120);
    EXPECT_EQ(chosen, 1);
}

TEST_F(Input, AClickShorterThanAFrameIsATapAlsoBesideATouchscreen) {
    plug(rt::DeviceEvent::touchscreen, true);
    draw = [&] { sys_key_req(app, KEY_DIR_SELECT, 0, 0, 1136, 640); };
    frames();
    mouse(true, 50, 50);
    mouse(false, 50, 50);
    frames(2);
    EXPECT_TRUE(app.joyTrg & kSelect);
}

/// Input events that come while the game is stuck are all handled in the next frame. This frame
/// often consists of several engine passes, of which only the last one is drawn.
TEST_F(Input, AClickInAFrameOfSeveralPassesLeavesNoFingerBehind) {
    draw = [&] { sys_key_req(app, KEY_DIR_0, 100, 100, 80, 40); };
    for (const int hidden : {0, 1, 2, 3}) {
        SCOPED_TRACE(hidden);
        frames(10);
        app.not_flip_cnt = static_cast<std::int16_t>(hidden);
        mouse(true, 120, 120);
        mouse(false, 120, 120);
        frames(10);
        EXPECT_FALSE(app.joy);
        mouse(true, 120, 120);
        frames();
        EXPECT_TRUE(app.joyNowTrg) << "the next click should be handled";
        mouse(false, 120, 120);
    }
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
        frames();
        finger(0, TouchPhase::began, 120, 120);
        frames(2);
        finger(0, TouchPhase::moved, to.x, to.y);
        frames(2);
        finger(0, TouchPhase::ended, to.x, to.y);
        frames();
        EXPECT_FALSE(app.joyTrg);
        frames();
        EXPECT_FALSE(app.joy);
    }
}

TEST_F(Input, AFingerWhoseEndGotLostLetsGo) {
    draw = [&] { sys_key_req(app, KEY_DIR_0, 100, 100, 80, 40); };
    frames();
    finger(0, TouchPhase::began, 120, 120);
    frames(2);
    EXPECT_TRUE(app.joy);
    machine.devices = rt::Devices();  // the touchscreen never reported that the finger was lifted
    frames(2);
    EXPECT_FALSE(app.joy);
    finger(0, TouchPhase::began, 120, 120);
    frames();
    EXPECT_TRUE(app.joyNowTrg);
}

TEST_F(Input, WhatWasHeldWhenTheWindowWasLeftIsLetGo) {
    draw = [&] {
        sys_key_req(app, KEY_DIR_0, 100, 100, 80, 40);
        sys_key_req(app, KEY_DIR_1, 300, 100, 80, 40);
    };
    frames();
    mouse(true, 120, 120);
    frames(3);
    machine.devices.release_all();
    machine.host.on_focus(false);
    machine.host.on_focus(true);
    frames(10);
    EXPECT_FALSE(app.joy);
    mouse(true, 320, 120);
    frames(3);
    mouse(false, 320, 120);
    frames();
    EXPECT_TRUE(app.joyTrg & bit(KEY_DIR_1))
        << "the first click after the return to the window should be handled";
}

TEST_F(Input, WhatAppearsBelowARestingFingerIsNotPressed) {
    draw = [&] { sys_key_req(app, KEY_DIR_0, 100, 100, 80, 40); };
    finger(0, TouchPhase::began, 120, 120);
    frames(2);
    key_buf_clear(app);  // as when a message opens
    frames(60);
    EXPECT_FALSE(app.joy);
    finger(0, TouchPhase::ended, 120, 120);
    frames();
    EXPECT_FALSE(app.joyTrg);
}

/// The mouse must also work while the touchscreen reports a touch, because the player's thumb holds
/// the device or the screen never reported that a finger was lifted.
TEST_F(Input, TheMouseIsHeardWhileAHandRestsOnTheScreen) {
    draw = [&] {
        sys_key_req(app, KEY_DIR_0, 100, 100, 80, 40);
        sys_key_req(app, KEY_DIR_1, 300, 100, 80, 40);
    };
    for (const int place : {120, 700}) {
        SCOPED_TRACE(place);
        frames();
        finger(0, TouchPhase::began, place, 120);
        frames(60);
        for (int click = 0; click < 2; ++click) {
            mouse(true, 320, 120);
            frames();
            EXPECT_FALSE(app.joyTrg);
            frames(3);
            EXPECT_EQ(app.joy, bit(KEY_DIR_1));
            mouse(false, 320, 120);
            frames();
            EXPECT_EQ(app.joyTrg, bit(KEY_DIR_1));
            frames(3);
            EXPECT_FALSE(app.joy);
        }
        finger(0, TouchPhase::ended, place, 120);
        frames(3);
        finger(0, TouchPhase::began, 120, 120);
        frames();
        EXPECT_EQ(app.joyNowTrg, bit(KEY_DIR_0))
            << "touches should be handled again after the finger was lifted";
        finger(0, TouchPhase::ended, 120, 120);
        frames(3);
    }
}

TEST_F(Input, TwoFingersHoldTwoKeysEachForItself) {
    draw = [&] {
        sys_key_req(app, KEY_DIR_0, 100, 100, 80, 40);
        sys_key_req(app, KEY_DIR_1, 200, 100, 80, 40);
    };
    frames();
    finger(0, TouchPhase::began, 120, 120);
    finger(1, TouchPhase::began, 220, 120);
    frames(2);
    EXPECT_EQ(app.joy, bit(KEY_DIR_0) | bit(KEY_DIR_1));
    finger(1, TouchPhase::ended, 220, 120);
    frames();
    EXPECT_EQ(app.joyTrg, bit(KEY_DIR_1));
    frames();
    EXPECT_EQ(app.joy, bit(KEY_DIR_0));
}

TEST_F(Input, TwoFingersPinch) {
    finger(0, TouchPhase::began, 200, 300);
    finger(1, TouchPhase::began, 400, 300);
    frames();
    struct Step {
        int x, pinch;
    };
    // Values of `pinch_flg`: 0 = no pinch, 1 = the fingers rest, 2 = they move together, 3 = they
    // move apart. A pinch begins with 1, when their distance has changed by more than 50 pixels. In
    // this small window, one pixel is as wide as four pixels of the game's screen.
    for (const Step& step :
         {Step{500, 0}, Step{620, 1}, Step{700, 3}, Step{704, 1}, Step{600, 2}}) {
        finger(1, TouchPhase::moved, step.x, 300);
        frames();
        EXPECT_EQ(app.sys->pinch_flg, step.pinch) << step.x;
    }
    finger(1, TouchPhase::ended, 600, 300);
    frames(2);
    EXPECT_EQ(app.sys->pinch_flg, 0);
    finger(0, TouchPhase::ended, 200, 300);

    draw = [&] { sys_key_req(app, KEY_DIR_MOVE, 100, 150, 300, 300, KEY_ON_PROC_ANA); };
    frames(2);
    finger(0, TouchPhase::began, 120, 300);
    finger(1, TouchPhase::began, 900, 300);
    frames(2);
    finger(0, TouchPhase::moved, 380, 300);
    frames();
    EXPECT_EQ(app.sys->pinch_flg, 0) << "a thumb on the on-screen pad shouldn't begin a pinch";
    EXPECT_EQ(app.joy & kDirections, kRight);
}

TEST_F(Input, ALongPressRepeatsInItsRhythm) {
    struct Case {
        int key;
        std::vector<int> pressed;  ///< frames in which the held button counts again
    };
    for (const Case& c :
         {Case{KEY_DIR_0, {0, 12, 20, 28}}, Case{KEY_DIR_SELECT, {0, 33, 36, 39}}}) {
        draw = [&] { sys_key_req(app, c.key, 100, 100, 80, 40); };
        frames(2);
        finger(0, TouchPhase::began, 120, 120);
        std::vector<int> pressed;
        for (int i = 0; i < c.pressed.back() + 2; ++i) {
            frames();
            if (app.joyCnt & bit(c.key)) pressed.push_back(i);
        }
        EXPECT_EQ(pressed, c.pressed) << c.key;
        finger(0, TouchPhase::ended, 120, 120);
        frames(2);
    }
}

TEST_F(Input, AKeyThatIsNotDrawnAgainLetsGo) {
    bool shown = true;
    draw = [&] {
        if (shown) sys_key_req(app, KEY_DIR_0, 100, 100, 80, 40);
    };
    frames();
    mouse(true, 120, 120);
    frames(2);
    EXPECT_TRUE(app.joy);
    shown = false;
    frames(2);
    EXPECT_FALSE(app.joy);
    mouse(false, 120, 120);
    frames();
    EXPECT_FALSE(app.joyTrg);
}

TEST_F(Input, TheVirtualPadGivesEightDirectionsFromItsMiddle) {
    draw = [&] { sys_key_req(app, KEY_DIR_MOVE, 100, 300, 200, 200, KEY_ON_PROC_ANA); };
    frames();
    struct Case {
        int dx, dy;
        std::int64_t keys;
    };
    finger(0, TouchPhase::began, 200, 400);
    frames();
    for (const Case& c :
         {Case{60, 0, kRight}, Case{50, 50, kRight | kDown}, Case{0, 60, kDown},
          Case{-50, 50, kDown | kLeft}, Case{-60, 0, kLeft}, Case{-50, -50, kLeft | kUp},
          Case{0, -60, kUp}, Case{50, -50, kUp | kRight}}) {
        finger(0, TouchPhase::moved, 200 + c.dx, 400 + c.dy);
        frames();
        EXPECT_EQ(app.joy & kDirections, c.keys) << c.dx << ", " << c.dy;
    }
    finger(0, TouchPhase::ended, 250, 350);
    frames(2);
    EXPECT_EQ(app.joy, 0);
}

/// Three rows of two items, each with a key of its own.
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
        frames(2);
    }

    template <class Press>
    void reaches_every_item(Press press) {
        // The items that the moves reach, starting from item 0.
        const std::array<int, 6> order{1, 3, 2, 4, 5, 5};
        const std::array<int, 5> moves{1, 2, 3, 2, 1};  // right, down, left, down, right
        for (int i = 0; i < 5; ++i) {
            press(moves[i], true);
            frames(2);
            press(moves[i], false);
            frames(2);
            EXPECT_EQ(app.selNum, order[i]);
            press(4, true);
            frames();
            EXPECT_EQ(app.joyTrg, bit(KEY_DIR_0 + order[i]));
            press(4, false);
            frames();
            EXPECT_EQ(app.joyTrg, 0);
        }
    }
};

TEST_F(Menu, IsWalkedAndChosenByKeyboardAlone) {
    constexpr std::array moves{rt::Key::up, rt::Key::right, rt::Key::down, rt::Key::left};
    constexpr std::array confirms{rt::Key::enter, rt::Key::pad_enter, rt::Key::space, rt::Key::z,
                                  rt::Key::a};
    std::size_t chosen = 0;
    reaches_every_item([&](int i, bool down) {
        if (i < 4) return key(moves[i], down);
        chosen += down;
        key(confirms[chosen % confirms.size()], down);
    });
}

TEST_F(Menu, IsWalkedAndChosenByPadAlone) {
    plug(rt::DeviceEvent::pad, true);
    constexpr std::array buttons{rt::PadButton::up, rt::PadButton::right, rt::PadButton::down,
                                 rt::PadButton::left, rt::PadButton::south};
    reaches_every_item([&](int i, bool down) { pad(buttons[i], down); });
}

TEST_F(Menu, AHeldDirectionRepeatsInItsRhythmAndStopsAtTheEnd) {
    draw = [&] {
        for (int item = 0; item < 5; ++item) {
            sys_key_req_num_tag(app, item, 1);
            sys_key_req(app, KEY_DIR_0 + item, 100, 100 + item * 60, 180, 50);
        }
    };
    frames(2);
    std::vector<int> moved;
    key(rt::Key::down, true);
    for (int i = 0, before = app.selNum; i < 60; ++i) {
        frames();
        if (app.selNum != before) moved.push_back(i);
        before = app.selNum;
    }
    EXPECT_EQ(moved, (std::vector{0, 12, 20, 28}));
    key(rt::Key::down, false);
    frames(2);
    press(rt::Key::down);
    EXPECT_EQ(app.selNum, 0)
        << "a new key press should move the selection from the last row to the first";
}

TEST_F(Menu, OnlyWhatIsStillHeldRepeats) {
    press(rt::Key::up);  // from the first row to the last
    press(rt::Key::down);
    const int before = app.selNum;
    key(rt::Key::right, true);
    frames(3);
    press(rt::Key::down);
    frames(20);
    EXPECT_EQ(app.selNum, before + 3)
        << "the cursor should move one item to the right and one row down";
}

TEST_F(Menu, AThumbThatSlipsOnTheStickMovesTheCursorOnce) {
    const auto push = [&](float x, float y) {
        machine.send({.kind = rt::DeviceEvent::Kind::stick, .position = {x, y}});
        frames(2);
    };
    press(rt::Key::down);  // to the second row
    const int before = app.selNum;
    push(0.5F, -0.4F);
    push(0.6F, -0.8F);
    EXPECT_EQ(app.selNum, before + 1)
        << "the cursor should only move to the right, where the stick went first";
    push(0, 0);
    push(-0.5F, -0.8F);
    EXPECT_EQ(app.selNum, before + 3) << "the cursor should move down";
    EXPECT_EQ(app.joy, kDown);
}

TEST_F(Menu, ADirectionAlsoHoldsTheKeyThatTurnsThePage) {
    constexpr int kTurnsRight = 8;
    draw = [&, menu = draw] {
        menu();
        sys_key_req_num_tag(app, 6, kTurnsRight);
        sys_key_req(app, KEY_DIR_31, 1000, 100, 50, 50);
    };
    frames(2);
    key(rt::Key::right, true);
    frames();
    EXPECT_TRUE(app.joyTrg & bit(KEY_DIR_31));
    frames(3);
    EXPECT_TRUE(IsKeyOshikomi(app, KEY_DIR_31));
    key(rt::Key::right, false);
    frames(2);
    EXPECT_EQ(app.joy, 0);
}

TEST_F(Menu, PullingThePadsPlugLeavesNoKeyStuck) {
    plug(rt::DeviceEvent::pad, true);
    pad(rt::PadButton::down, true);
    frames(3);
    EXPECT_TRUE(app.joy & kDown);
    plug(rt::DeviceEvent::pad, false);
    frames(2);
    EXPECT_FALSE(app.joy);
}

TEST_F(Menu, ARowWithTenItemsWrapsToItsFirst) {
    draw = [&] {
        for (int item = 0; item < 10; ++item) {
            sys_key_req_num_tag(app, item, 1);
            sys_key_req(app, KEY_DIR_0 + item, 100 + item * 100, 100, 90, 50);
        }
    };
    frames();
    check_dem_key_csr_pos_set(app, 9, -1);
    frames(2);
    key(rt::Key::right, true);
    frames();
    EXPECT_EQ(app.selNum, 0);
}

TEST_F(Input, TheBackKeyAnswersTheSoftKeyThatSaysSoAndElseAsksToLeave) {
    _setSoftLabel(app, 0, "戻る", 2);
    frames();
    key(rt::Key::escape, true);
    frames();
    EXPECT_EQ(app.joyTrg, kSoft1);
    key(rt::Key::escape, false);
    _setSoftLabel(app, 0, "", 0);
    app.sys->back_enable_flg = 1;
    frames(20);
    key(rt::Key::escape, true);
    frames();
    EXPECT_FALSE(app.game_end_flg)
        << "right after a menu has closed, Escape shouldn't ask whether to quit the game";
    key(rt::Key::escape, false);
    frames(60);
    key(rt::Key::escape, true);
    frames();
    EXPECT_EQ(app.game_end_flg, kQuitDialogOpen);
}

/// Fifty rows, of which five are visible.
class List : public Input {
  protected:
    List() {
        drag_button_init(app, 0, true, 400, 60, 50, 5, 1, 20);
        draw = [&] {
            const DragGrid rows{.cells = 5, .columns = 1, .pitch_y = 60, .cell = {0, 0, 400, 60}};
            drag_area_set(app, 0, {100, 100, 400, 300}, {100, 100, 400, 300}, rows);
            tapped = std::max(tapped, drag_button_ctrl(app, 0, first, cursor, true, 6));
        };
        frames(8);
    }
    void flick_up() {
        finger(0, TouchPhase::began, 300, 350);
        frames();
        finger(0, TouchPhase::moved, 300, 290);
        frames();
        finger(0, TouchPhase::moved, 300, 230);
        frames();
        finger(0, TouchPhase::ended, 300, 230);
        frames();
    }
    int first = 20, cursor = 20, tapped = -1;
};

TEST_F(List, FlicksGlidesAndRestsOnAWholeRow) {
    flick_up();
    const int when_let_go = first;
    frames();
    int x = 100, y = 100, shown = 0;
    EXPECT_TRUE(drag_button_draw_ctrl(app, 0, x, y, shown));
    EXPECT_GE(shown, when_let_go);
    EXPECT_LT(y, 100);
    frames(60);
    EXPECT_FALSE(drag_button_draw_ctrl(app, 0, x, y, shown));
    EXPECT_GT(first, when_let_go);
    EXPECT_GE(cursor, first);
    EXPECT_EQ(tapped, -1);
}

TEST_F(List, ATapStopsTheGlideAndOpensNothing) {
    flick_up();
    frames();
    finger(0, TouchPhase::began, 300, 200);
    frames();
    finger(0, TouchPhase::ended, 300, 200);
    frames(40);
    EXPECT_EQ(tapped, -1);
    EXPECT_FALSE(drag_button_stat_chk(app, 0));

    finger(0, TouchPhase::began, 300, 200);
    frames();
    finger(0, TouchPhase::ended, 300, 200);
    frames(2);
    EXPECT_EQ(tapped, 1);
}

TEST_F(List, WhatEndsElsewhereIsNoTap) {
    finger(0, TouchPhase::began, 300, 200);
    frames(60);
    mouse(true, 800, 500);
    frames(2);
    mouse(false, 800, 500);
    frames(20);
    EXPECT_EQ(tapped, -1) << "a click elsewhere shouldn't choose the row on which a finger rests";
    EXPECT_EQ(first, 20);
    finger(0, TouchPhase::began, 300, 350);
    frames();
    finger(0, TouchPhase::ended, 300, 230);
    frames(60);
    EXPECT_EQ(tapped, -1) << "a flick between two frames should scroll and not choose a row";
    EXPECT_GT(first, 20);
}

TEST_F(List, StopsAtBothEnds) {
    for (const int direction : {1, -1}) {
        for (int i = 0; i < 40; ++i) {
            finger(0, TouchPhase::began, 300, 250);
            frames();
            finger(0, TouchPhase::moved, 300, 250 + direction * 140);
            frames();
            finger(0, TouchPhase::ended, 300, 250 + direction * 140);
            frames(20);
        }
        EXPECT_EQ(first, direction > 0 ? 0 : 45);
    }
}

/// Sends everything that devices can report, in any order and as often as possible.
class Chaos {
  public:
    explicit Chaos(Game& game) : game_(game) {}

    void happen() {
        const int x = pick(1136), y = pick(640);
        const bool down = pick(2);
        switch (pick(6)) {
            case 0:
                return game_.mouse(down, x, y);
            case 1:
                return game_.finger(pick(30), static_cast<TouchPhase>(1 + pick(5)), x, y);
            case 2:
                return game_.key(static_cast<rt::Key>(pick(static_cast<int>(rt::Key::count))),
                                 down);
            case 3:
                return game_.pad(
                    static_cast<rt::PadButton>(pick(static_cast<int>(rt::PadButton::count))), down);
            case 4:
                return game_.plug(static_cast<rt::DeviceEvent::Device>(pick(4)), down);
            default:
                game_.machine.send(
                    {.kind = rt::DeviceEvent::Kind::stick,
                     .position = rt::Vec2(pick(201) - 100, pick(201) - 100) / 100.0F});
        }
    }
    int pick(int below) { return static_cast<int>(random_() % below); }

  private:
    Game& game_;
    std::mt19937 random_{7};
};

TEST_F(Menu, RandomEventsLeaveAllMasksAtRest) {
    Chaos chaos(*this);
    std::int64_t seen = 0;
    for (int i = 0; i < 100'000; ++i) {
        chaos.happen();
        if (chaos.pick(16) == 0) frames();
        seen |= app.joy;
    }
    EXPECT_TRUE(seen & kDirections && seen & bit(KEY_DIR_0 + 5));
    frames();
    machine.host.on_focus(false);
    machine.devices.release_all();
    frames(5);
    machine.host.on_focus(true);
    frames(40);
    EXPECT_EQ(app.joy | app.joyTrg | app.joyNowTrg | app.joyAdd | app.joyCnt, 0);
}

/// Runs the title, with random input if `chaos` is given, and returns which phases ran and which
/// keys counted.
std::string log_of(Game& game, Chaos* chaos) {
    std::string log;
    for (int i = 0; i < 400; ++i) {
        if (chaos && i > 50) chaos->happen();
        if (!game.frames()) return log;
        log += std::to_string(game.app.gamPha) + ' ' + std::to_string(game.app.joyTrg) + '\n';
    }
    return log;
}

TEST(Recording, IsPlayedAgainAsItWas) {
    const TemporaryFolder folder;
    Game played({.record = folder / "tape"});
    Chaos chaos(played);
    const std::string first = log_of(played, &chaos);
    Game again({.replay = folder / "tape"});
    EXPECT_EQ(log_of(again, nullptr), first);
}

}  // namespace
}  // namespace seirinki
