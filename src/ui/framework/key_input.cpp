#include "ui/framework/key_input.h"

#include "input/devices.h"
#include "input/keys.h"
#include "state/game_system.h"

namespace seirinki::XdGUI::Bridge::KeyInput {
namespace {

/// Pad button, or the key in its place.
bool pressed(GameLib& app, rt::PadButton button, rt::Key key) {
    return GKEY::CheckGamePadDown(app, button) || GKEY::GetKeyUp(app, key);
}

}  // namespace

bool IsDown(GameLib& app, EKey key) {
    using rt::Key;
    using rt::PadButton;
    switch (key) {
        case EKey::Up:
            return app.joyCnt & kUp;
        case EKey::Down:
            return app.joyCnt & kDown;
        case EKey::Left:
            return app.joyCnt & kLeft;
        case EKey::Right:
            return app.joyCnt & kRight;
        case EKey::Submit:
            return app.joyCnt & kSelect;
        case EKey::Cancel:
            return app.joyCnt & kCancel;
        case EKey::X:
            return pressed(app, PadButton::west, Key::x);
        case EKey::Y:
            return pressed(app, PadButton::north, Key::c);
        case EKey::RT:
            return pressed(app, PadButton::right_shoulder, Key::e);
        case EKey::LT:
            return pressed(app, PadButton::left_shoulder, Key::q);
        case EKey::Plus:
            return pressed(app, PadButton::left_stick, Key::p);
        case EKey::Start:
            return pressed(app, PadButton::start, Key::s);
        case EKey::None:
            break;
    }
    return false;
}

}  // namespace seirinki::XdGUI::Bridge::KeyInput
