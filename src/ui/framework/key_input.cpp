#include "ui/framework/key_input.h"

#include <algorithm>

#include "input/devices.h"
#include "input/keys.h"
#include "state/game_system.h"
#include "ui/framework/screen_work.h"

namespace seirinki::XdGUI::Bridge::KeyInput {
namespace {

/// Pad button, or a key in its place.
bool pressed(const GameLib& app, rt::PadButton button, std::initializer_list<rt::Key> keys) {
    return GKEY::CheckGamePadDown(app, button) ||
           std::ranges::any_of(keys, [&](rt::Key key) { return GKEY::GetKeyDown(app, key); });
}

/// Held keys move on. But nothing is decided twice by one press: what comes next, and what is left
/// of a thing, its hand hasn't seen yet.
std::int64_t presses(const GameLib& app) {
    constexpr std::int64_t kDecide = kSelect | kCancel;
    return app.joyCnt & (~kDecide | app.joyNowTrg);
}

}  // namespace

void keep_presses(GameLib& app) { screen_work(app).kept_presses |= presses(app); }

bool is_pad(const GameLib& app) { return app.sys->devices && app.sys->devices->pad_in_hand(); }

bool IsDown(GameLib& app, EKey key) {
    const std::int64_t pressed_now = presses(app) | screen_work(app).kept_presses;
    using rt::Key;
    using rt::PadButton;
    switch (key) {
        case EKey::Up:
            return pressed_now & kUp;
        case EKey::Down:
            return pressed_now & kDown;
        case EKey::Left:
            return pressed_now & kLeft;
        case EKey::Right:
            return pressed_now & kRight;
        case EKey::Submit:
            return pressed_now & kSelect;
        case EKey::Cancel:
            return pressed_now & kCancel;
        case EKey::X:
            return pressed(app, PadButton::west, {Key::x});
        case EKey::Y:
            return pressed(app, PadButton::north, {Key::c});
        case EKey::RT:
            return pressed(app, PadButton::right_shoulder, {Key::r, Key::e});
        case EKey::LT:
            return pressed(app, PadButton::left_shoulder, {Key::l, Key::q});
        case EKey::Plus:
            return pressed(app, PadButton::left_stick, {Key::p});
        case EKey::Start:
            return pressed(app, PadButton::start, {Key::s});
        case EKey::None:
            break;
    }
    return false;
}

}  // namespace seirinki::XdGUI::Bridge::KeyInput
