#include "ui/framework/key_input.h"

#include <algorithm>

#include "input/devices.h"
#include "input/keys.h"
#include "state/game_system.h"
#include "ui/framework/screen_state.h"

namespace seirinki::XdGUI::Bridge::KeyInput {
namespace {

/// Whether a gamepad button, or one of the equivalent keys on the keyboard, was pressed.
bool is_pressed(const GameLib& app, rt::PadButton button, std::initializer_list<rt::Key> keys) {
    return GKEY::CheckGamePadDown(app, button) ||
           std::ranges::any_of(keys, [&](rt::Key key) { return GKEY::GetKeyDown(app, key); });
}

/// Returns the pressed keys. Held arrow keys repeat, but confirm and cancel count only once per
/// press, because a repeat could confirm something that the player hasn't seen yet.
std::int64_t current_presses(const GameLib& app) {
    constexpr std::int64_t kNonRepeatingKeys = kSelect | kCancel;
    return app.joyCnt & (~kNonRepeatingKeys | app.joyNowTrg);
}

}  // namespace

void buffer_presses(GameLib& app) {
    screen_state(app).buffered_presses |= current_presses(app);
    screen_state(app).buffered_new_presses |= app.joyNowTrg;
}

std::int64_t pressed_keys(GameLib& app) {
    return current_presses(app) | screen_state(app).buffered_presses;
}

std::int64_t newly_pressed_keys(GameLib& app) {
    return pressed_keys(app) & (app.joyNowTrg | screen_state(app).buffered_new_presses);
}

bool is_gamepad_active(const GameLib& app) {
    return app.sys->devices && app.sys->devices->uses_gamepad();
}

bool IsDown(const GameLib& app, EKey key) {
    using rt::Key;
    using rt::PadButton;
    switch (key) {
        case EKey::X:
            return is_pressed(app, PadButton::west, {Key::x});
        case EKey::Y:
            return is_pressed(app, PadButton::north, {Key::c});
        case EKey::RT:
            return is_pressed(app, PadButton::right_shoulder, {Key::r, Key::e});
        case EKey::LT:
            return is_pressed(app, PadButton::left_shoulder, {Key::l, Key::q});
        case EKey::Plus:
            return is_pressed(app, PadButton::left_stick, {Key::p});
        case EKey::Start:
            return is_pressed(app, PadButton::start, {Key::s});
        case EKey::None:
            break;
    }
    return false;
}

}  // namespace seirinki::XdGUI::Bridge::KeyInput
