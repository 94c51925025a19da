/*
 * Feeds mouse, touch, keyboard and gamepad events into a running game and checks the key masks,
 * the menu cursor, pinches and list scrolling that result. The fixture replaces the game's phase
 * with a callback, in which a test registers its buttons anew in every frame. Events take effect
 * only when frames run, so the number of frames between two events is part of what is tested. In
 * the masks, `joy` holds the keys that are down, `joyNowTrg` those just pressed, `joyTrg` those
 * that trigger an action and `joyCnt` the presses including repeats. The last tests send random
 * events and replay a recorded run.
 */
#include <gtest/gtest.h>

#include <functional>
#include <random>
#include <vector>

#include "common/notify.h"
#include "input/cursor.h"
#include "input/drag.h"
#include "input/key_masks.h"
#include "input/keys.h"
#include "input/touches.h"
#include "menu/notices.h"
#include "support/whole_game.h"

namespace seirinki {
namespace {

using rt::TouchPhase;

/// Runs the game's real frames; `draw_buttons` registers the buttons that the screen shows.
class Input : public testing::Test, protected Game {
  protected:
    Input() {
        // The callback reads the member in each frame, so a test can exchange its buttons at any
        // time. The check is needed because some tests register none.
        override_phase([this] {
            if (draw_buttons) draw_buttons();
        });
        run_frames(20);  // input before the first picture doesn't count
    }

    // The functions stored here often capture a test's local variables by reference, so no frame
    // may run after the test's body has ended.
    std::function<void()> draw_buttons;
};

// The one is widened before the shift, because an `int` has too few bits for the higher keys.
constexpr std::int64_t bit(int key) { return std::int64_t{1} << key; }

TEST_F(Input, ATapTriggersItsKeyInExactlyOneFrame) {
    draw_buttons = [&] { sys_key_req(app, KEY_DIR_0, 100, 100, 80, 40); };
    run_frames();
    send_mouse(true, 120, 120);
    run_frames();
    EXPECT_TRUE(app.joy & bit(KEY_DIR_0));
    EXPECT_TRUE(app.joyNowTrg & bit(KEY_DIR_0));
    EXPECT_TRUE(IsKeyOshikomi(app, KEY_DIR_0));
    // A button on the screen triggers when it is released, not when it is pressed. This is what
    // lets a finger slide off to cancel.
    EXPECT_FALSE(app.joyTrg);
    run_frames(3);
    send_mouse(false, 120, 120);
    run_frames();
    EXPECT_TRUE(app.joyTrg & bit(KEY_DIR_0));
    run_frames();
    EXPECT_FALSE(app.joy | app.joyTrg);
}

TEST_F(Input, UnknownKeysAreIgnored) {
    press(rt::Key::none);
    EXPECT_EQ(app.sys->gpad_btn_on_cnt, 0);
    press(rt::Key::z);
    EXPECT_GT(app.sys->gpad_btn_on_cnt, 0);
    press(rt::PadButton::south);
    press(rt::Key::none);
    EXPECT_TRUE(app.sys->devices->uses_gamepad())
        << "after a volume key, the game should still treat the gamepad as the device in use";
}

TEST_F(Input, InputThatDismissesANoticeDoesNothingElse) {
    int chosen = 0;
    draw_buttons = [&] {
        sys_key_req(app, KEY_DIR_0, 100, 100, 80, 40);
        // Counts every frame in which some key triggers, so input that leaks through the notice is
        // noticed, whichever key it becomes.
        chosen += app.joyTrg != 0;
    };
    const std::function<void()> ways[] = {[&] { click(120, 120); }, [&] { press(rt::Key::enter); },
                                          [&] { press(rt::PadButton::south); }};
    for (const auto& press_something : ways) {
        notify_req(app, "荷物がいっぱいです", "", NoticeTime::until_touch);
        run_frames(300);
        ASSERT_TRUE(can_dismiss_notice(app));
        press_something();
        run_frames(30);
        EXPECT_EQ(app.sys->notices.step, NoticeQueue::Step::idle);
        EXPECT_EQ(chosen, 0);
    }
    // Without a notice the same click must count. This also shows that the zeros above don't come
    // from a button that never works.
    click(120, 120);
    EXPECT_EQ(chosen, 1);
}

TEST_F(Input, ClickShorterThanAFrameCountsAsATap) {
    set_connected(rt::DeviceEvent::touchscreen, true);
    draw_buttons = [&] { sys_key_req(app, KEY_DIR_SELECT, 0, 0, 1136, 640); };
    run_frames();
    // Both events arrive before a frame runs. The release must not cancel the press, so the
    // trigger is expected after the second frame.
    send_mouse(true, 50, 50);
    send_mouse(false, 50, 50);
    run_frames(2);
    EXPECT_TRUE(app.joyTrg & kSelect);
}

/// Input events that come while the game is stuck are all handled in the next frame. This frame
/// often consists of several engine passes, of which only the last one is drawn.
TEST_F(Input, ClickDuringUndrawnPassesIsReleased) {
    draw_buttons = [&] { sys_key_req(app, KEY_DIR_0, 100, 100, 80, 40); };
    for (const int hidden : {0, 1, 2, 3}) {
        SCOPED_TRACE(hidden);
        run_frames(10);
        app.not_flip_cnt = static_cast<std::int16_t>(hidden);
        send_mouse(true, 120, 120);
        send_mouse(false, 120, 120);
        run_frames(10);
        // The click is over, so no key may remain down, even if the pass that handled the press
        // was not drawn.
        EXPECT_FALSE(app.joy);
        send_mouse(true, 120, 120);
        run_frames();
        EXPECT_TRUE(app.joyNowTrg) << "the next click should be handled";
        send_mouse(false, 120, 120);
    }
}

TEST_F(Input, SlidingOffReleasesAndIsNoTap) {
    draw_buttons = [&] {
        sys_key_req(app, KEY_DIR_0, 100, 100, 80, 40);
        sys_key_req(app, KEY_DIR_1, 200, 100, 80, 40);
    };
    struct Case {
        const char* where;
        int x, y;
    };
    // The second button covers x from 200 to 280, so the finger ends on it at 240. It must not
    // trigger either, because the touch began on another one.
    for (const Case& to : {Case{"beside all keys", 600, 400}, Case{"onto another key", 240, 120}}) {
        SCOPED_TRACE(to.where);
        run_frames();
        send_touch(0, TouchPhase::began, 120, 120);
        run_frames(2);
        send_touch(0, TouchPhase::moved, to.x, to.y);
        run_frames(2);
        send_touch(0, TouchPhase::ended, to.x, to.y);
        run_frames();
        EXPECT_FALSE(app.joyTrg);
        run_frames();
        EXPECT_FALSE(app.joy);
    }
}

TEST_F(Input, LostTouchEndReleasesItsKey) {
    draw_buttons = [&] { sys_key_req(app, KEY_DIR_0, 100, 100, 80, 40); };
    run_frames();
    send_touch(0, TouchPhase::began, 120, 120);
    run_frames(2);
    EXPECT_TRUE(app.joy);
    machine.devices = rt::Devices();  // the touchscreen never reported that the finger was lifted
    run_frames(2);
    EXPECT_FALSE(app.joy);
    // The same finger number is used again: the lost touch must not block a new one.
    send_touch(0, TouchPhase::began, 120, 120);
    run_frames();
    EXPECT_TRUE(app.joyNowTrg);
}

TEST_F(Input, LosingFocusReleasesHeldKeys) {
    draw_buttons = [&] {
        sys_key_req(app, KEY_DIR_0, 100, 100, 80, 40);
        sys_key_req(app, KEY_DIR_1, 300, 100, 80, 40);
    };
    run_frames();
    send_mouse(true, 120, 120);
    run_frames(3);
    // No event for the mouse button follows, so the key can only be released by this reset and the
    // change of focus.
    machine.devices.release_all();
    machine.host.on_focus(false);
    machine.host.on_focus(true);
    run_frames(10);
    EXPECT_FALSE(app.joy);
    send_mouse(true, 320, 120);
    run_frames(3);
    send_mouse(false, 320, 120);
    run_frames();
    EXPECT_TRUE(app.joyTrg & bit(KEY_DIR_1))
        << "the first click after the return to the window should be handled";
}

TEST_F(Input, NewButtonUnderARestingFingerIsNotPressed) {
    draw_buttons = [&] { sys_key_req(app, KEY_DIR_0, 100, 100, 80, 40); };
    send_touch(0, TouchPhase::began, 120, 120);
    run_frames(2);
    // The finger stays down and the button is still registered in each frame. Even so, the key
    // must not be pressed again until the finger is lifted.
    key_buf_clear(app);  // as when a message opens
    run_frames(60);
    EXPECT_FALSE(app.joy);
    send_touch(0, TouchPhase::ended, 120, 120);
    run_frames();
    EXPECT_FALSE(app.joyTrg);
}

/// The mouse must also work while the touchscreen reports a touch, because the player's thumb holds
/// the device or the screen never reported that a finger was lifted.
TEST_F(Input, MouseWorksWhileAHandRestsOnTheScreen) {
    draw_buttons = [&] {
        sys_key_req(app, KEY_DIR_0, 100, 100, 80, 40);
        sys_key_req(app, KEY_DIR_1, 300, 100, 80, 40);
    };
    // At 120 the hand rests on the first button, at 700 beside both.
    for (const int place : {120, 700}) {
        SCOPED_TRACE(place);
        run_frames();
        send_touch(0, TouchPhase::began, place, 120);
        run_frames(60);
        for (int click = 0; click < 2; ++click) {
            send_mouse(true, 320, 120);
            run_frames();
            // When the mouse takes over, the button under the hand is given up. That must not
            // count as a tap on it.
            EXPECT_FALSE(app.joyTrg);
            run_frames(3);
            // Compares the whole mask, so the button under the resting hand must not be held at
            // the same time.
            EXPECT_EQ(app.joy, bit(KEY_DIR_1));
            send_mouse(false, 320, 120);
            run_frames();
            EXPECT_EQ(app.joyTrg, bit(KEY_DIR_1));
            run_frames(3);
            EXPECT_FALSE(app.joy);
        }
        send_touch(0, TouchPhase::ended, place, 120);
        run_frames(3);
        send_touch(0, TouchPhase::began, 120, 120);
        run_frames();
        EXPECT_EQ(app.joyNowTrg, bit(KEY_DIR_0))
            << "touches should be handled again after the finger was lifted";
        send_touch(0, TouchPhase::ended, 120, 120);
        run_frames(3);
    }
}

TEST_F(Input, TwoFingersHoldTwoKeysEachForItself) {
    draw_buttons = [&] {
        sys_key_req(app, KEY_DIR_0, 100, 100, 80, 40);
        sys_key_req(app, KEY_DIR_1, 200, 100, 80, 40);
    };
    run_frames();
    send_touch(0, TouchPhase::began, 120, 120);
    send_touch(1, TouchPhase::began, 220, 120);
    run_frames(2);
    // Each finger keeps its own key, so lifting the second one below triggers only that key and
    // leaves the first one down.
    EXPECT_EQ(app.joy, bit(KEY_DIR_0) | bit(KEY_DIR_1));
    send_touch(1, TouchPhase::ended, 220, 120);
    run_frames();
    EXPECT_EQ(app.joyTrg, bit(KEY_DIR_1));
    run_frames();
    EXPECT_EQ(app.joy, bit(KEY_DIR_0));
}

TEST_F(Input, TwoFingersPinch) {
    send_touch(0, TouchPhase::began, 200, 300);
    send_touch(1, TouchPhase::began, 400, 300);
    run_frames();
    struct Step {
        int x, pinch;
    };
    // A pinch begins when the distance of the fingers has changed by more than 50 pixels. In this
    // small window, one pixel is as wide as four pixels of the game's screen.
    for (const Step& step :
         {Step{500, pinch::none}, Step{620, pinch::steady}, Step{700, pinch::opening},
          Step{704, pinch::steady}, Step{600, pinch::closing}}) {
        // The fingers start 200 apart. At x = 500 the distance has grown by 100, which is 25
        // window pixels and too little; at 620 it has grown by 220, or 55, and the pinch begins.
        // The step to 700 adds 20 and opens it, the step to 704 adds only 1 and is steady, and the
        // step to 600 takes away 26 and closes it.
        send_touch(1, TouchPhase::moved, step.x, 300);
        run_frames();
        EXPECT_EQ(app.sys->pinch_flg, step.pinch) << step.x;
    }
    send_touch(1, TouchPhase::ended, 600, 300);
    run_frames(2);
    EXPECT_EQ(app.sys->pinch_flg, pinch::none);
    send_touch(0, TouchPhase::ended, 200, 300);

    draw_buttons = [&] { sys_key_req(app, KEY_DIR_MOVE, 100, 150, 300, 300, KEY_ON_PROC_ANA); };
    run_frames(2);
    send_touch(0, TouchPhase::began, 120, 300);
    send_touch(1, TouchPhase::began, 900, 300);
    run_frames(2);
    // The distance shrinks from 780 to 520, or by 65 window pixels. That would be enough for a
    // pinch if the first finger were not on the pad.
    send_touch(0, TouchPhase::moved, 380, 300);
    run_frames();
    EXPECT_EQ(app.sys->pinch_flg, pinch::none)
        << "a thumb on the on-screen pad shouldn't begin a pinch";
    EXPECT_EQ(app.joy & kDirections, kRight);
}

TEST_F(Input, HeldKeysRepeatAtTheirInterval) {
    struct Case {
        int key;
        // The first key waits 12 frames and then repeats every 8, the second waits 33 and then
        // repeats every 3.
        std::vector<int> pressed;  ///< frames in which the held button counts again
    };
    for (const Case& c :
         {Case{KEY_DIR_0, {0, 12, 20, 28}}, Case{KEY_DIR_SELECT, {0, 33, 36, 39}}}) {
        draw_buttons = [&] { sys_key_req(app, c.key, 100, 100, 80, 40); };
        run_frames(2);
        send_touch(0, TouchPhase::began, 120, 120);
        std::vector<int> pressed;
        // Runs one frame beyond the last expected repeat, so that an extra one directly after it
        // would be noticed.
        for (int i = 0; i < c.pressed.back() + 2; ++i) {
            run_frames();
            if (app.joyCnt & bit(c.key)) pressed.push_back(i);
        }
        EXPECT_EQ(pressed, c.pressed) << c.key;
        send_touch(0, TouchPhase::ended, 120, 120);
        run_frames(2);
    }
}

TEST_F(Input, HiddenKeyIsReleased) {
    bool shown = true;
    draw_buttons = [&] {
        if (shown) sys_key_req(app, KEY_DIR_0, 100, 100, 80, 40);
    };
    run_frames();
    send_mouse(true, 120, 120);
    run_frames(2);
    EXPECT_TRUE(app.joy);
    // A button that is no longer registered loses its key without any event from the mouse, and
    // the later release must not count as a tap.
    shown = false;
    run_frames(2);
    EXPECT_FALSE(app.joy);
    send_mouse(false, 120, 120);
    run_frames();
    EXPECT_FALSE(app.joyTrg);
}

TEST_F(Input, TheVirtualPadGivesEightDirectionsFromItsMiddle) {
    draw_buttons = [&] { sys_key_req(app, KEY_DIR_MOVE, 100, 300, 200, 200, KEY_ON_PROC_ANA); };
    run_frames();
    struct Case {
        int dx, dy;
        std::int64_t keys;
    };
    // The pad covers 200 by 200 pixels from (100, 300), so the touch begins exactly in its middle.
    send_touch(0, TouchPhase::began, 200, 400);
    run_frames();
    for (const Case& c :
         {Case{60, 0, kRight}, Case{50, 50, kRight | kDown}, Case{0, 60, kDown},
          Case{-50, 50, kDown | kLeft}, Case{-60, 0, kLeft}, Case{-50, -50, kLeft | kUp},
          Case{0, -60, kUp}, Case{50, -50, kUp | kRight}}) {
        // The finger slides around without being lifted, so each direction must also clear the
        // keys of the one before.
        send_touch(0, TouchPhase::moved, 200 + c.dx, 400 + c.dy);
        run_frames();
        EXPECT_EQ(app.joy & kDirections, c.keys) << c.dx << ", " << c.dy;
    }
    send_touch(0, TouchPhase::ended, 250, 350);
    run_frames(2);
    EXPECT_EQ(app.joy, 0);
}

/// Three rows of two items, each with a key of its own.
class Menu : public Input {
  protected:
    Menu() {
        draw_buttons = [&] {
            for (int item = 0; item < 6; ++item) {
                // The number and tag are set right before the key that they describe. Item 3, for
                // example, is in the second column and second row, at (300, 160).
                sys_key_req_num_tag(app, item, key_tag::menu_item);
                sys_key_req(app, KEY_DIR_0 + item, 100 + item % 2 * 200, 100 + item / 2 * 60, 180,
                            50);
            }
        };
        run_frames(2);
    }

    // The values index the arrays of keys and pad buttons in the tests below, so their order must
    // match.
    enum Button { up, right, down, left, confirm };

    /// Moves from item 0 to all others and chooses each of them. `press` presses or releases a
    /// `Button`.
    template <class Press>
    void expect_every_item_reached(Press press) {
        // The path is 0, 1, 3, 2, 4, 5, which visits each other item once and uses three of the
        // four directions.
        constexpr std::pair<Button, int> kMoves[] = {
            {right, 1}, {down, 3}, {left, 2}, {down, 4}, {right, 5}};
        for (const auto& [direction, reached_item] : kMoves) {
            press(direction, true);
            run_frames(2);
            press(direction, false);
            run_frames(2);
            EXPECT_EQ(app.selNum, reached_item);
            press(confirm, true);
            run_frames();
            // Unlike a tap, a confirm key triggers in the frame in which it is pressed. While it
            // stays down it must not trigger again in the next frame.
            EXPECT_EQ(app.joyTrg, bit(KEY_DIR_0 + reached_item));
            press(confirm, false);
            run_frames();
            EXPECT_EQ(app.joyTrg, 0);
        }
    }
};

TEST_F(Menu, CanBeUsedByKeyboardAlone) {
    constexpr std::array moves{rt::Key::up, rt::Key::right, rt::Key::down, rt::Key::left};
    constexpr std::array confirms{rt::Key::enter, rt::Key::pad_enter, rt::Key::space, rt::Key::z,
                                  rt::Key::a};
    std::size_t chosen = 0;
    expect_every_item_reached([&](Button button, bool is_down) {
        if (button != confirm) return send_key(moves[button], is_down);
        // Counts presses only, so that the release uses the same key as its press. The five items
        // take the indices 1, 2, 3, 4 and 0, which tries every confirm key once.
        chosen += is_down;
        send_key(confirms[chosen % confirms.size()], is_down);
    });
}

TEST_F(Menu, CanBeUsedByPadAlone) {
    // The pad is connected before its buttons are sent, since unplugging it releases its keys.
    set_connected(rt::DeviceEvent::pad, true);
    constexpr std::array buttons{rt::PadButton::up, rt::PadButton::right, rt::PadButton::down,
                                 rt::PadButton::left, rt::PadButton::south};
    expect_every_item_reached(
        [&](Button button, bool is_down) { send_pad_button(buttons[button], is_down); });
}

TEST_F(Menu, HeldDirectionRepeatsAndStopsAtTheEnd) {
    draw_buttons = [&] {
        for (int item = 0; item < 5; ++item) {
            sys_key_req_num_tag(app, item, key_tag::menu_item);
            sys_key_req(app, KEY_DIR_0 + item, 100, 100 + item * 60, 180, 50);
        }
    };
    run_frames(2);
    std::vector<int> moved;
    send_key(rt::Key::down, true);
    for (int i = 0, before = app.selNum; i < 60; ++i) {
        run_frames();
        if (app.selNum != before) moved.push_back(i);
        before = app.selNum;
    }
    // Four moves lead from the first of the five rows to the last. The key is held for 60 frames,
    // so later repeats must not wrap around.
    EXPECT_EQ(moved, (std::vector{0, 12, 20, 28}));
    send_key(rt::Key::down, false);
    run_frames(2);
    press(rt::Key::down);
    EXPECT_EQ(app.selNum, 0)
        << "a new key press should move the selection from the last row to the first";
}

TEST_F(Menu, OnlyHeldKeysRepeat) {
    press(rt::Key::up);  // from the first row to the last
    press(rt::Key::down);
    const int before = app.selNum;
    send_key(rt::Key::right, true);
    run_frames(3);
    press(rt::Key::down);
    // Longer than the 12 frames after which a held key first repeats. The released keys must not
    // move the cursor again.
    run_frames(20);
    EXPECT_EQ(app.selNum, before + 3)
        << "the cursor should move one item to the right and one row down";
}

TEST_F(Menu, SlippingStickMovesTheCursorOnce) {
    const auto push = [&](float x, float y) {
        machine.inject_event({.kind = rt::DeviceEvent::Kind::stick, .position = {x, y}});
        run_frames(2);
    };
    press(rt::Key::down);  // to the second row
    const int before = app.selNum;
    // A negative y points down. This push leans to the right, and the next one leans further down
    // without passing the middle, so it must not count as a new direction.
    push(0.5F, -0.4F);
    push(0.6F, -0.8F);
    EXPECT_EQ(app.selNum, before + 1)
        << "the cursor should only move to the right, where the stick went first";
    push(0, 0);
    // After the return to the middle a new direction counts. Starting from item 2, the cursor has
    // gone to 3 and now goes down to 5.
    push(-0.5F, -0.8F);
    EXPECT_EQ(app.selNum, before + 3) << "the cursor should move down";
    EXPECT_EQ(app.joy, kDown);
}

TEST_F(Menu, DirectionKeyAlsoTurnsThePage) {
    // The old function is copied into the new one. Captured by reference, it would be the new
    // function itself and call itself without end.
    draw_buttons = [&, menu = draw_buttons] {
        menu();
        sys_key_req_num_tag(app, 6, key_tag::press_on_right);
        sys_key_req(app, KEY_DIR_31, 1000, 100, 50, 50);
    };
    run_frames(2);
    send_key(rt::Key::right, true);
    run_frames();
    EXPECT_TRUE(app.joyTrg & bit(KEY_DIR_31));
    run_frames(3);
    EXPECT_TRUE(IsKeyOshikomi(app, KEY_DIR_31));
    send_key(rt::Key::right, false);
    run_frames(2);
    EXPECT_EQ(app.joy, 0);
}

TEST_F(Menu, UnpluggingThePadReleasesItsKeys) {
    set_connected(rt::DeviceEvent::pad, true);
    send_pad_button(rt::PadButton::down, true);
    run_frames(3);
    EXPECT_TRUE(app.joy & kDown);
    // No release event is sent for the held button, so unplugging alone must clear the key.
    set_connected(rt::DeviceEvent::pad, false);
    run_frames(2);
    EXPECT_FALSE(app.joy);
}

TEST_F(Menu, ARowWithTenItemsWrapsToItsFirst) {
    draw_buttons = [&] {
        for (int item = 0; item < 10; ++item) {
            sys_key_req_num_tag(app, item, key_tag::menu_item);
            sys_key_req(app, KEY_DIR_0 + item, 100 + item * 100, 100, 90, 50);
        }
    };
    run_frames();
    // Puts the cursor on the last of the ten items, from where one step to the right must lead to
    // item 0.
    check_dem_key_csr_pos_set(app, 9, -1);
    run_frames(2);
    send_key(rt::Key::right, true);
    run_frames();
    EXPECT_EQ(app.selNum, 0);
}

TEST_F(Input, BackKeyPressesTheBackSoftKeyOrOpensTheQuitDialog) {
    _setSoftLabel(app, 0, "戻る", 2);
    run_frames();
    send_key(rt::Key::escape, true);
    run_frames();
    // As long as the soft key has this label, Escape acts as that key and does not ask about
    // quitting.
    EXPECT_EQ(app.joyTrg, kSoftKey1);
    send_key(rt::Key::escape, false);
    _setSoftLabel(app, 0, "", 0);
    app.sys->back_enable_flg = 1;
    run_frames(20);
    send_key(rt::Key::escape, true);
    run_frames();
    EXPECT_FALSE(app.game_end_flg)
        << "right after a menu has closed, Escape shouldn't ask whether to quit the game";
    send_key(rt::Key::escape, false);
    // Twenty frames after the label changed, Escape was still ignored. With these 60 more, the
    // same key opens the dialog.
    run_frames(60);
    send_key(rt::Key::escape, true);
    run_frames();
    EXPECT_EQ(app.game_end_flg, kQuitDialogOpen);
}

/// Fifty rows, of which five are visible.
class ScrollingList : public Input {
  protected:
    ScrollingList() {
        drag_button_init(app, 0, true, 400, 60, 50, 5, 1, 20);
        draw_buttons = [&] {
            const DragGrid rows{.cells = 5, .columns = 1, .pitch_y = 60, .cell = {0, 0, 400, 60}};
            drag_area_set(app, 0, {100, 100, 400, 300}, {100, 100, 400, 300}, rows);
            // The result is -1 when no row was tapped. Keeping the maximum prevents later frames
            // from overwriting a tap before the test looks at it.
            tapped = std::max(tapped, drag_button_ctrl(app, 0, first, cursor, true, 6));
        };
        run_frames(8);
    }
    // Moves up by 120 pixels, which is two rows of 60, and lifts the finger while the list is
    // still in motion.
    void flick_up() {
        send_touch(0, TouchPhase::began, 300, 350);
        run_frames();
        send_touch(0, TouchPhase::moved, 300, 290);
        run_frames();
        send_touch(0, TouchPhase::moved, 300, 230);
        run_frames();
        send_touch(0, TouchPhase::ended, 300, 230);
        run_frames();
    }
    int first = 20, cursor = 20, tapped = -1;
};

TEST_F(ScrollingList, FlickScrollsAndStopsAtAWholeRow) {
    flick_up();
    const int first_at_release = first;
    run_frames();
    int x = 100, y = 100, shown = 0;
    EXPECT_TRUE(drag_button_draw_ctrl(app, 0, x, y, shown));
    EXPECT_GE(shown, first_at_release);
    // One frame after the release the list is between two rows, so its first row is drawn above
    // the top of the area at 100.
    EXPECT_LT(y, 100);
    run_frames(60);
    EXPECT_FALSE(drag_button_draw_ctrl(app, 0, x, y, shown));
    EXPECT_GT(first, first_at_release);
    // The cursor started on the first visible row and must be carried along when that row scrolls
    // out of view.
    EXPECT_GE(cursor, first);
    EXPECT_EQ(tapped, -1);
}

TEST_F(ScrollingList, TapStopsScrollingWithoutSelecting) {
    flick_up();
    run_frames();
    // This touch lands while the list still moves, so it only stops it. The same touch on the
    // resting list chooses a row below.
    send_touch(0, TouchPhase::began, 300, 200);
    run_frames();
    send_touch(0, TouchPhase::ended, 300, 200);
    run_frames(40);
    EXPECT_EQ(tapped, -1);
    EXPECT_FALSE(drag_button_stat_chk(app, 0));

    send_touch(0, TouchPhase::began, 300, 200);
    run_frames();
    send_touch(0, TouchPhase::ended, 300, 200);
    run_frames(2);
    // Rows are counted from the top of the visible area: (200 - 100) / 60 gives 1, however far the
    // list has scrolled.
    EXPECT_EQ(tapped, 1);
}

TEST_F(ScrollingList, TouchThatEndsElsewhereIsNoTap) {
    send_touch(0, TouchPhase::began, 300, 200);
    run_frames(60);
    send_mouse(true, 800, 500);
    run_frames(2);
    send_mouse(false, 800, 500);
    run_frames(20);
    EXPECT_EQ(tapped, -1) << "a click elsewhere shouldn't choose the row on which a finger rests";
    EXPECT_EQ(first, 20);
    send_touch(0, TouchPhase::began, 300, 350);
    run_frames();
    // No move is reported between the two events, so the flick can only be recognised from where
    // the touch ends.
    send_touch(0, TouchPhase::ended, 300, 230);
    run_frames(60);
    EXPECT_EQ(tapped, -1) << "a flick between two frames should scroll and not choose a row";
    EXPECT_GT(first, 20);
}

TEST_F(ScrollingList, StopsAtBothEnds) {
    for (const int direction : {1, -1}) {
        // Each drag covers 140 pixels, more than two rows, so 40 of them are more than enough to
        // cross all fifty rows.
        for (int i = 0; i < 40; ++i) {
            send_touch(0, TouchPhase::began, 300, 250);
            run_frames();
            send_touch(0, TouchPhase::moved, 300, 250 + direction * 140);
            run_frames();
            send_touch(0, TouchPhase::ended, 300, 250 + direction * 140);
            run_frames(20);
        }
        // Dragging down leads to row 0. Dragging up ends at 50 - 5 = 45, where the last five rows
        // fill the area.
        EXPECT_EQ(first, direction > 0 ? 0 : 45);
    }
}

/// Sends everything that devices can report, in any order and as often as possible.
class RandomInput {
  public:
    explicit RandomInput(Game& game) : game_(game) {}

    void send_random_event() {
        const int x = random_below(1136), y = random_below(640);
        const bool down = random_below(2);
        switch (random_below(6)) {
            case 0:
                return game_.send_mouse(down, x, y);
            case 1:
                // The numbers go up to 29, far more fingers than a hand has, and the phases from 1
                // to 5. Ends without a beginning and repeated beginnings occur too.
                return game_.send_touch(random_below(30),
                                        static_cast<TouchPhase>(1 + random_below(5)), x, y);
            case 2:
                return game_.send_key(
                    static_cast<rt::Key>(random_below(static_cast<int>(rt::Key::count))), down);
            case 3:
                return game_.send_pad_button(static_cast<rt::PadButton>(random_below(
                                                 static_cast<int>(rt::PadButton::count))),
                                             down);
            case 4:
                return game_.set_connected(static_cast<rt::DeviceEvent::Device>(random_below(4)),
                                           down);
            default:
                game_.machine.inject_event(
                    {.kind = rt::DeviceEvent::Kind::stick,
                     .position =
                         rt::Vec2(random_below(201) - 100, random_below(201) - 100) / 100.0F});
        }
    }
    // The limit must be above zero. Results go from 0 to `below - 1`, so passing an enum's `count`
    // never yields `count` itself.
    int random_below(int below) { return static_cast<int>(random_() % below); }

  private:
    Game& game_;
    // The fixed seed gives the same events in every run, so a failure can be repeated.
    std::mt19937 random_{7};
};

TEST_F(Menu, RandomEventsLeaveNoKeyPressed) {
    RandomInput chaos(*this);
    std::int64_t seen = 0;
    for (int i = 0; i < 100'000; ++i) {
        chaos.send_random_event();
        // On average 16 events share a frame, so many presses and releases arrive together.
        if (chaos.random_below(16) == 0) run_frames();
        seen |= app.joy;
    }
    // Makes sure that the random events really pressed directions and the last menu item.
    // Otherwise the final check would prove little.
    EXPECT_TRUE(seen & kDirections && seen & bit(KEY_DIR_0 + 5));
    run_frames();
    machine.host.on_focus(false);
    // Releases everything while the window has no focus. The frames after its return give repeats
    // and pending triggers time to end before all masks are compared with zero.
    machine.devices.release_all();
    run_frames(5);
    machine.host.on_focus(true);
    run_frames(40);
    EXPECT_EQ(app.joy | app.joyTrg | app.joyNowTrg | app.joyAdd | app.joyCnt, 0);
}

/// Runs the title, with random input if `chaos` is given, and returns which phases ran and which
/// keys counted.
std::string record_run(Game& game, RandomInput* chaos) {
    std::string log;
    for (int i = 0; i < 400; ++i) {
        // The first 51 frames run without random input.
        if (chaos && i > 50) chaos->send_random_event();
        // Random input may end the game early. The log then stops there, and the replay must stop
        // at the same frame to match.
        if (!game.run_frames()) return log;
        log += std::to_string(game.app.gamPha) + ' ' + std::to_string(game.app.joyTrg) + '\n';
    }
    return log;
}

TEST(Recording, ReplayMatchesTheRecordedRun) {
    // Declared before both games, so the folder is removed only after they are destroyed.
    const TemporaryFolder folder;
    Game played({.record = folder / "tape"});
    RandomInput chaos(played);
    const std::string first = record_run(played, &chaos);
    Game again({.replay = folder / "tape"});
    // No random input is given here, so everything that happens in the second run comes from the
    // tape.
    EXPECT_EQ(record_run(again, nullptr), first);
}

}  // namespace
}  // namespace seirinki
