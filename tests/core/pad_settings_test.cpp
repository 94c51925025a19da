#include "core/phases.h"
#include "input/pad.h"
#include "runtime/image.h"
#include "state/save_map.h"
#include "whole_game.h"

namespace seirinki {
namespace {

void press(Game& game, rt::PadButton button) {
    using Event = rt::DeviceEvent;
    for (const bool down : {true, false}) {
        game.machine.devices.feed({Event::Kind::pad_button, static_cast<int>(button), down});
        game.frames(4);
    }
}

TEST(PadSettings, SwitchThePadAndExchangeButtons) {
    Game game;
    game.go_to_title();
    game.frames(30);
    GameLib& app = game.app;
    app.gamPha = kPhasePadSettings;
    game.frames(20);
    if (const char* file = std::getenv("SHOT")) rt::write_png(file, game.machine.capture());

    press(game, rt::PadButton::right);
    EXPECT_EQ(get(app, place::gamepad_on), 1);
    press(game, rt::PadButton::down);
    EXPECT_EQ(app.selOption, 2);
    const int confirm = get(app, place::gamepad_buttons[0]);
    const int back = get(app, place::gamepad_buttons[1]);
    press(game, rt::PadButton::east);  // the button that goes back now confirms
    EXPECT_EQ(get(app, place::gamepad_buttons[0]), back);
    EXPECT_EQ(get(app, place::gamepad_buttons[1]), confirm);
}

}  // namespace
}  // namespace seirinki
