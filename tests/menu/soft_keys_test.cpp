/*
 * Runs the back button's handler in each frame and adds up what it reports, so that touch, Escape
 * and the pad's east button must each count exactly once. After BackBtn::End the same press must
 * count nothing.
 */
#include "menu/soft_keys.h"

#include "support/whole_game.h"
#include "ui/framework/bridge.h"

using namespace seirinki;
namespace BackBtn = XdGUI::Bridge::BackBtn;

namespace {

TEST(SoftKeys, BackWorksByTouchKeyAndPad) {
    Game game;
    int heard = 0;
    game.override_phase([&] { heard += BackBtn::Run(game.app, true); });
    game.run_frames(20);
    BackBtn::Init(game.app, false);
    game.run_frames(5);
    EXPECT_EQ(heard, 0);
    game.click(1082, 574);
    EXPECT_EQ(heard, 1);
    game.press(rt::Key::escape);
    EXPECT_EQ(heard, 2);
    game.run_frames(20);
    game.press(rt::PadButton::east);
    EXPECT_EQ(heard, 3);
    BackBtn::End(game.app);
    game.run_frames(20);
    game.press(rt::PadButton::east);
    EXPECT_EQ(heard, 3);
}

}  // namespace
