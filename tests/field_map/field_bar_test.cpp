/*
 * Plays the whole game in one village and sends raw mouse, key and touch input at fixed frame
 * counts. One test makes the party walk by click or by key, then clicks the menu button just after
 * the bar is gone and expects a screen to open. The other steers with a held finger across the
 * corner controls and expects the walk to go on.
 */
#include <gtest/gtest.h>

#include "field/actors/character_flags.h"
#include "support/whole_game.h"
#include "ui/framework/bridge.h"

using namespace seirinki;

/// The bar disappears when the party starts walking. A click on one of its buttons that arrives
/// slightly later still counts.
TEST(FieldBar, AcceptsClicksShortlyAfterItDisappeared) {
    constexpr Point kMenu = {1086, 112}, kLeft = {380, 330}, kRight = {760, 330};
    Game game;
    game.go_to_village();
    game.run_frames(120);
    int round = 0;
    for (const bool by_key : {false, true}) {
        for (const int held : {1, 2, 5, 9}) {
            for (const int walked : {12, 13, 14, 15}) {
                // Odd rounds walk left and even rounds right, so the party goes to and fro over 32
                // rounds instead of drifting to an obstacle, where its x wouldn't change.
                const bool left = ++round % 2 != 0;
                const Point goal = left ? kLeft : kRight;
                const rt::Key key = left ? rt::Key::left : rt::Key::right;
                const int from = game.app.gchr_x[0];
                by_key ? game.send_key(key, true) : game.send_mouse(true, goal.x, goal.y);
                game.run_frames(3);
                // A click must end here, or the later press on the menu wouldn't be a new one. A
                // key stays down until after that press, so both ways of walking are tested.
                if (!by_key) game.send_mouse(false, goal.x, goal.y);
                game.run_frames(walked);
                EXPECT_NE(game.app.gchr_x[0], from);
                game.send_mouse(true, kMenu.x, kMenu.y);
                game.run_frames(held);
                game.send_mouse(false, kMenu.x, kMenu.y);
                game.run_frames(4);
                game.send_key(key, false);
                game.run_frames(40);
                EXPECT_TRUE(XdGUI::Bridge::IsRunning(game.app))
                    << (by_key ? "by key" : "by click") << ", held for " << held << " frames after "
                    << walked;
                // An open screen would take the input of the next round, so escape gets up to five
                // tries to close it.
                for (int i = 0; i < 5 && XdGUI::Bridge::IsRunning(game.app); ++i) {
                    game.press(rt::Key::escape);
                    game.run_frames(60);
                }
            }
        }
    }
}

/// A finger that steers the party may pass over the bar or the small map. Afterwards it continues
/// to steer the party.
TEST(FieldBar, IgnoresAFingerThatSteersTheParty) {
    using rt::TouchPhase;
    Game game;
    game.go_to_village();
    game.run_frames(120);
    game.send_touch(0, TouchPhase::began, 380, 330);
    game.run_frames(20);
    game.send_touch(0, TouchPhase::moved, 70, 40);
    game.run_frames(10);
    game.send_touch(0, TouchPhase::moved, 760, 330);
    game.run_frames(10);
    const int from = game.app.gchr_x[0];
    game.run_frames(40);
    EXPECT_GT(game.app.gchr_x[0], from + 60);
    game.send_touch(0, TouchPhase::ended, 760, 330);
}
