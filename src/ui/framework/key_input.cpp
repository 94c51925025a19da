#include "ui/framework/key_input.h"

#include <algorithm>

#include "input/devices.h"
#include "input/keys.h"
#include "state/game_system.h"
#include "ui/framework/screen_work.h"

namespace seirinki::XdGUI::Bridge::KeyInput {
namespace {

/// Whether a gamepad button, or one of the equivalent keys on the keyboard, was pressed.
bool pressed(const GameLib& app, rt::PadButton button, std::initializer_list<rt::Key> keys) {
    return GKEY::CheckGamePadDown(app, button) ||
           std::ranges::any_of(keys, [&](rt::Key key) { return GKEY::GetKeyDown(app, key); });
}

/// Returns the pressed keys. Held arrow keys repeat, but confirm and cancel count only once per
/// press, because a repeat could confirm something that the player hasn't seen yet.
std::int64_t presses(const GameLib& app) {
    constexpr std::int64_t kDecide = kSelect | kCancel;
    return app.joyCnt & (~kDecide | app.joyNowTrg);
}

}  // namespace

void keep_presses(GameLib& app) {
    screen_work(app).kept_presses |= presses(app);
    screen_work(app).kept_news |= app.joyNowTrg;
}

std::int64_t keys_now(GameLib& app) { return presses(app) | screen_work(app).kept_presses; }

std::int64_t new_keys(GameLib& app) {
    return keys_now(app) & (app.joyNowTrg | screen_work(app).kept_news);
}

bool is_pad(const GameLib& app) { return app.sys->devices && app.sys->devices->pad_in_hand(); }

bool IsDown(const GameLib& app, EKey key) {
    using rt::Key;
    using rt::PadButton;
    switch (key) {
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
