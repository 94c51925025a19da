/*
 * Runs the whole game as far as its pad settings and drives them with pad buttons, reading the
 * values back after each step. The presses build on each other, so their order matters: right
 * switches the pad on, down moves to option 2, and east exchanges two buttons there.
 */
#include <gtest/gtest.h>

#include <cstdlib>

#include "core/phases.h"
#include "input/pad.h"
#include "runtime/image.h"
#include "state/save_map.h"
#include "support/whole_game.h"

namespace seirinki {
namespace {

TEST(PadSettings, SwitchThePadAndExchangeButtons) {
    Game game;
    game.go_to_title();
    game.frames(30);
    GameLib& app = game.app;
    app.gamPha = kPhasePadSettings;
    game.frames(20);
    if (const char* file = std::getenv("SHOT")) rt::write_png(file, game.machine.capture());

    game.press(rt::PadButton::right);
    EXPECT_EQ(get(app, place::gamepad_on), 1);
    game.press(rt::PadButton::down);
    EXPECT_EQ(app.selOption, 2);
    game.press(rt::PadButton::up);
    EXPECT_EQ(get(app, place::gamepad_on), 1) << "passing by changes nothing";
    game.press(rt::PadButton::down);
    // Both values are read before the exchange, which overwrites them.
    const int confirm = get(app, place::gamepad_buttons[0]);
    const int back = get(app, place::gamepad_buttons[1]);
    game.press(rt::PadButton::east);  // the button that goes back now confirms
    EXPECT_EQ(get(app, place::gamepad_buttons[0]), back);
    EXPECT_EQ(get(app, place::gamepad_buttons[1]), confirm);
}

}  // namespace
}  // namespace seirinki
