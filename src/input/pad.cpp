#include "input/pad.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "data/engine/keys.h"
#include "input/buttons.h"
#include "input/devices.h"
#include "input/keys.h"
#include "platform/device_services.h"
#include "platform/records.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

enum PadUse : int { kPadOn = 1, kPadOff = 2 };  // 0 if it was never set

constexpr int kFirstFunctionByte = 102;
constexpr std::array kDefaultButtons{9, 11, 4, 8, 10, 7, 5};

/// In `gpad_joy_tbl`, rows 0 to 3 are the directions, and the rows from this one on are the button
/// functions.
constexpr int kFunctionRow = 4;
constexpr std::int64_t kBackKey = -2;
/// Button functions from this number on only work while the screen requests them.
constexpr int kFirstOnRequest = 3;

/// The function of a hardware button.
struct Wired {
    Button button;
    int function;
};
constexpr std::array<Wired, 6> kWired{{{Button::confirm, 0},
                                       {Button::cancel, 1},
                                       {Button::north, 2},
                                       {Button::west, 3},
                                       {Button::right_shoulder, 4},
                                       {Button::left_shoulder, 6}}};

int function_of(const GameLib& app, int button) {
    for (int i = 0; i < static_cast<int>(kDefaultButtons.size()); ++i) {
        if (get(app, place::gamepad_buttons[i]) == button) return i;
    }
    return -1;
}

void press_on_pad(GameLib& app, int button) {
    gameSystem& sys = *app.sys;
    sys.sys_key_flg = MenuCursor::Button::pressed;
    sys.gpad_btn_num = button;
    switch (button) {
        case 0:
            sys.sys_menu_csr_add_x = 0, sys.sys_menu_csr_add_y = -1;
            return;
        case 1:
            sys.sys_menu_csr_add_x = 1, sys.sys_menu_csr_add_y = 0;
            return;
        case 2:
            sys.sys_menu_csr_add_x = 0, sys.sys_menu_csr_add_y = 1;
            return;
        case 3:
            sys.sys_menu_csr_add_x = -1, sys.sys_menu_csr_add_y = 0;
            return;
        default:
            if (function_of(app, button) == 0) sys.sys_menu_csr_select = true;
    }
}

/// Presses or releases a logical button.
void gpad_setState(GameLib& app, int button, bool down) {
    if (button < 0 || button >= PadLayer::kButtons) return;
    if (app.sys->gpad_button_selected[button] == down) return;
    app.sys->gpad_button_selected[button] = down;
    if (down) {
        press_on_pad(app, button);
    } else if (std::ranges::none_of(app.sys->gpad_button_selected,
                                    [](bool held) { return held; })) {
        app.sys->sys_key_flg = MenuCursor::Button::released;
    }
}

/// Returns the directions of the left stick: up, right, down, left. If `askew` is set, as for
/// walking, two directions can be active at once. Otherwise only the axis on which the stick is
/// pushed further counts, so that a slipping thumb doesn't also move the cursor sideways in a list.
/// The active axis counts double, so that it doesn't change by accident.
std::array<bool, 4> stick_directions(const GameLib& app, bool askew) {
    constexpr float kPushed = 0.4F, kTurned = 2;
    if (!app.sys->devices || !uses_pad(app)) return {};
    const Vec2 stick = app.sys->devices->stick();
    const auto& before = app.sys->gpad_button_selected;
    const float upright = std::abs(stick.y) * (before[0] || before[2] ? kTurned : 1);
    const float across = std::abs(stick.x) * (before[1] || before[3] ? kTurned : 1);
    const bool goes_upright = askew || upright >= across, goes_across = askew || upright < across;
    return {goes_upright && stick.y > kPushed, goes_across && stick.x > kPushed,
            goes_upright && stick.y < -kPushed, goes_across && stick.x < -kPushed};
}

}  // namespace

void gpad_key_event_chk(GameLib& app, bool walks) {
    const auto down = [&](Button button) {
        return Input_GetButton(app, button) || Input_GetButtonDown(app, button);
    };
    constexpr std::array kDirectionButtons{Button::up, Button::right, Button::down, Button::left};
    const std::array stick = stick_directions(app, walks && !app.sys->dim_key_flg);
    for (std::size_t i = 0; i < stick.size(); ++i)
        gpad_setState(app, static_cast<int>(i), stick[i] || down(kDirectionButtons[i]));
    for (std::size_t i = 0; i < kWired.size(); ++i) {
        // The button's function may change while it is held, so `held_as` stores which logical
        // button to release.
        int8_t& held_as = app.sys->held_as[i];
        const bool pressed = down(kWired[i].button);
        if (pressed == (held_as != -1)) continue;
        if (pressed)
            held_as = static_cast<int8_t>(get(app, place::gamepad_buttons[kWired[i].function]));
        gpad_setState(app, held_as, pressed);
        if (!pressed) held_as = -1;
    }
}

HeldKeys gpad_joy_data_get(const GameLib& app, int button) {
    if (button < 0 || !app.sys->gpad_button_selected[button]) return {};
    if (button < kFunctionRow) return {SYSDAT::gpad_joy_tbl[button].keys};
    const int function = function_of(app, button);
    if (function < 0) return {};
    const int asked = app.sys->gpad_joy_act[button];
    if (function >= kFirstOnRequest && !asked) return {};
    const PadKeys row = SYSDAT::gpad_joy_tbl[kFunctionRow + function];
    if (row.keys == kBackKey) return {0, true};
    return {asked == 2 ? row.step_keys : row.keys};
}

HeldKeys gpad_joy_data_get(const GameLib& app) {
    HeldKeys all;
    for (int button = 0; button < PadLayer::kButtons; ++button) {
        const HeldKeys one = gpad_joy_data_get(app, button);
        all.bits |= one.bits;
        all.back |= one.back;
    }
    return all;
}

void icase_joy_act_req(GameLib& app, int function, int type) {
    const int button = get(app, place::gamepad_buttons[function - kFirstFunctionByte]);
    if (button < 4 || button >= PadLayer::kButtons) return;
    app.sys->gpad_joy_act[button] = static_cast<int8_t>(type + 1);
}

/// Returns true if no assignment was ever stored, or if the stored one leaves a function without a
/// button.
bool gpad_btn_data_init_chk(const GameLib& app) {
    std::array<int, kDefaultButtons.size()> stored{};
    for (std::size_t i = 0; i < stored.size(); ++i)
        stored[i] = get(app, place::gamepad_buttons[static_cast<int>(i)]);
    return !std::ranges::is_permutation(stored, kDefaultButtons);
}

void gpad_btn_data_init(GameLib& app) {
    for (std::size_t i = 0; i < kDefaultButtons.size(); ++i) {
        set(app, place::gamepad_buttons[static_cast<int>(i)], kDefaultButtons[i]);
    }
}

bool uses_pad(const GameLib& app) { return get(app, place::gamepad_on) != kPadOff; }
void use_pad(GameLib& app, bool on) { set(app, place::gamepad_on, on ? kPadOn : kPadOff); }

bool confirms_with_right(const GameLib& app) {
    return get(app, place::gamepad_buttons[0]) == kDefaultButtons[1];
}

bool confirm_lies_right(const GameLib& app) {
    return confirms_with_right(app) != has_a_on_the_right(app);
}

bool exchange_pad_buttons(GameLib& app) {
    if (GKEY::CheckGamePad(app, rt::PadButton::south) ||
        GKEY::CheckGamePad(app, rt::PadButton::east))
        return false;
    const Place confirm = place::gamepad_buttons[0], back = place::gamepad_buttons[1];
    const int kept = get(app, confirm);
    set(app, confirm, get(app, back));
    set(app, back, kept);
    store_system_record(app);
    return true;
}

void xplay_ctrl(GameLib& app) { set(app, place::keys_in_use, app.sys->gpad_btn_on_cnt >= 1); }

}  // namespace seirinki
