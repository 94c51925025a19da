/*
 * Checks what the back key does in each situation, using Escape and the east button of a pad. A
 * press is either translated into a key that the current screen understands, which shows up in
 * joyTrg, or it opens or closes the quit dialog. The tests set the flags of a situation directly
 * in the game's state, run frames so that they take effect, and then compare the key sent and the
 * state of the dialog.
 */
#include "core/back_key.h"

#include <gtest/gtest.h>

#include "input/buttons.h"
#include "input/key_masks.h"
#include "input/keys.h"
#include "platform/device_services.h"
#include "state/save_layout.h"
#include "support/whole_game.h"

namespace seirinki {
namespace {

/// A game with an empty screen that accepts the back key.
struct BackKeyTest : testing::Test, Game {
    // The empty phase replaces the real screens, so none of them reacts to the keys or changes the
    // flags that a test sets.
    BackKeyTest() {
        override_phase([] {});
        run_frames(20);
        app.sys->back_enable_flg = 1;
    }
    /// Returns the keys that one press of Escape sends.
    std::int64_t press_escape() {
        // The key is read after one frame, while it is still newly pressed. The 20 frames after
        // the release outlast the 15 frames in which a second press is ignored, so calls can
        // follow each other directly.
        send_key(rt::Key::escape, true);
        run_frames();
        const std::int64_t keys = app.joyTrg;
        send_key(rt::Key::escape, false);
        run_frames(20);
        return keys;
    }
};

TEST_F(BackKeyTest, SendsTheKeyOfTheTopmostContext) {
    struct Case {
        const char* what;
        void (*set_up)(GameLib& app);
        std::int64_t keys;
    };
    // Ordered by rising precedence, so that each case overrides those before.
    for (const Case& c : {
             Case{"automatic battle", [](GameLib& a) { a.battle_flg = a.btl_auto_flg = true; },
                  kSoftKey1},
             Case{"soft keys for a moment",
                  [](GameLib& a) { a.sys->wk.menu_soft_key_draw_onetime = true; }, kSoftKey1},
             Case{"an inn's message",
                  [](GameLib& a) {
                      a.gamPha = kPhaseField, a.scr_msg_wait = 2, a.yad_plate_flg = 1;
                  },
                  kSoftKey1},
             Case{"the history", [](GameLib& a) { a.c_menu_return[1] = 12; }, kSoftKey2},
             Case{"a battle's result", [](GameLib& a) { a.battle_end_flg = true; }, kSelect},
             Case{"its question", [](GameLib& a) { a.selView = 1; }, kSoftKey1},
             Case{"the field menu", [](GameLib& a) { a.menu_open_flg = true; }, 0},
             Case{"the right soft key", [](GameLib& a) { _setSoftLabel(a, 1, "戻る", 2); },
                  kSoftKey2},
             Case{"the left soft key", [](GameLib& a) { _setSoftLabel(a, 0, "キャンセル", 3); },
                  kSoftKey1},
         }) {
        // Nothing is reset between the cases, so their order matters.
        c.set_up(app);
        run_frames();
        EXPECT_EQ(press_escape(), c.keys) << c.what;
        // In the case of the field menu, the press sends no key but must itself clear the flag
        // that the case has set.
        EXPECT_FALSE(app.menu_open_flg);
        EXPECT_EQ(app.game_end_flg, kNotQuitting);
    }
}

TEST_F(BackKeyTest, DoesNotSkipATalkThatTheTitleHasCutShort) {
    constexpr int kTalk = 4;
    set(app, saved::event_kind, kTalk);
    app.scr_msg_idx = 0;
    // The unary plus makes the first member of the pair a plain integer.
    for (const auto& [phase, keys] :
         {std::pair(+kPhaseField, kCancel), {+kPhaseOptionsShown, kSoftKey1}}) {
        app.gamPha = phase;
        app.sys->wk.menu_soft_key_draw = true;
        EXPECT_EQ(press_escape(), keys);
    }
}

TEST_F(BackKeyTest, OpensAndClosesTheQuitDialog) {
    // Escape opens the dialog in both rounds; only the way of closing it differs.
    for (const bool by_pad : {false, true}) {
        run_frames(60);
        press_escape();
        EXPECT_EQ(app.game_end_flg, kQuitDialogOpen);
        by_pad ? press(rt::PadButton::east) : press(rt::Key::escape);
        run_frames(20);
        EXPECT_EQ(app.game_end_flg, kNotQuitting);
    }
}

TEST_F(BackKeyTest, DoesNotOpenTheQuitDialogBehindAPage) {
    app.menuBackFadeTime = 8;
    // Neither page may let the press through to the dialog: both receive the left soft key
    // instead.
    for (const int phase : {kPhaseNewGame, kPhaseOptionsShown}) {
        app.gamPha = phase;
        app.title_jump = phase != kPhaseNewGame;
        EXPECT_EQ(press_escape(), kSoftKey1);
        EXPECT_EQ(app.game_end_flg, kNotQuitting);
    }
}

TEST_F(BackKeyTest, IsNotHeardTwiceWithin15Frames) {
    _setSoftLabel(app, 0, "戻る", 2);
    run_frames();
    int heard = 0;
    for (int i = 0; i < 15; ++i) {
        // The key goes down in even frames, so it is pressed 8 times in 15 frames, of which one
        // may be heard.
        send_key(rt::Key::escape, i % 2 == 0);
        run_frames();
        heard += (app.joyTrg & kSoftKey1) != 0;
    }
    EXPECT_EQ(heard, 1);
}

TEST_F(BackKeyTest, OnAPadNeverOpensTheQuitDialog) {
    // The same button does close the dialog once it is open.
    press(rt::PadButton::east);
    EXPECT_EQ(app.game_end_flg, kNotQuitting);
}

TEST_F(BackKeyTest, StopsAutoBattleInEveryFrame) {
    app.battle_flg = app.btl_auto_flg_keep = true;
    int stops = 0;
    // Runs as the phase, so it counts the frames in which the stop button is seen as pressed.
    override_phase([&] { stops += IsButtonDownSoftKey(app, soft_key::stop_auto_battle); });
    for (int i = 0; i < 6; ++i) {
        send_key(rt::Key::escape, i % 2 == 0);
        run_frames();
    }
    // The key goes down in frames 0, 2 and 4, and all three must count, without the pause of 15
    // frames that applies elsewhere.
    EXPECT_EQ(stops, 3);
}

TEST_F(BackKeyTest, ClosesOnlyTheDeviceWindow) {
    // Two pages show that the press closes the window rather than turning the page.
    show_pages(app, {{"one"}, {"two"}});
    run_frames(3);
    press_escape();
    EXPECT_FALSE(is_device_window_open(app))
        << "one press should close the window, even on its first page";
    EXPECT_EQ(app.game_end_flg, kNotQuitting);
}

}  // namespace
}  // namespace seirinki
