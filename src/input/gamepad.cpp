#include "input/gamepad.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "data/engine/keys.h"
#include "input/buttons.h"
#include "input/cursor.h"
#include "input/devices.h"
#include "input/keys.h"
#include "platform/device_services.h"
#include "platform/records.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

enum PadUse : int { kPadOn = 1, kPadOff = 2 };  // 0 if it was never set

constexpr int kFirstFunctionByte = 102;
constexpr std::array kDefaultButtons{9, 11, 4, 8, 10, 7, 5};

constexpr std::int64_t kBackKey = -2;

/// The functions of a button. The functions from the last one on only work while the screen
/// requests them.
enum PadFunction : int { kConfirm, kGoBack, kFirstRequestedFunction = 3 };

/// The function of a hardware button.
struct ButtonFunction {
    Button button;
    int function;
};
constexpr std::array<ButtonFunction, 6> kButtonFunctions{{{Button::confirm, kConfirm},
                                                          {Button::cancel, kGoBack},
                                                          {Button::north, 2},
                                                          {Button::west, 3},
                                                          {Button::right_shoulder, 4},
                                                          {Button::left_shoulder, 6}}};

/// Returns the function that is assigned to a logical button, as an index of
/// `saved::gamepad_buttons`, or -1 if there is none.
int assigned_function(const GameLib& app, int button) {
    for (int i = 0; i < static_cast<int>(kDefaultButtons.size()); ++i) {
        if (get(app, saved::gamepad_buttons[i]) == button) return i;
    }
    return -1;
}

void press_pad_button(GameLib& app, int button) {
    gameSystem& sys = *app.sys;
    sys.sys_key_flg = MenuCursor::Button::pressed;
    sys.gpad_btn_num = button;
    if (button < pad_direction::count) {
        sys.sys_menu_csr_add_x = kCursorDirections[button].dx;
        sys.sys_menu_csr_add_y = kCursorDirections[button].dy;
    } else if (assigned_function(app, button) == kConfirm) {
        sys.sys_menu_csr_select = true;
    }
}

/// Presses or releases a logical button.
void gpad_setState(GameLib& app, int button, bool down) {
    if (button < 0 || button >= PadLayer::kButtons) return;
    if (app.sys->gpad_button_selected[button] == down) return;
    app.sys->gpad_button_selected[button] = down;
    if (down) {
        press_pad_button(app, button);
    } else if (std::ranges::none_of(app.sys->gpad_button_selected,
                                    [](bool held) { return held; })) {
        app.sys->sys_key_flg = MenuCursor::Button::released;
    }
}

/// Returns the directions of the left stick, in the order of `pad_direction`. If `allow_diagonal`
/// is set, as for walking, two directions can be active at once. Otherwise only the axis on which
/// the stick is pushed further counts, so that a slipping thumb doesn't also move the cursor
/// sideways in a list. The active axis counts double, so that it doesn't change by accident.
std::array<bool, pad_direction::count> stick_directions(const GameLib& app, bool allow_diagonal) {
    constexpr float kStickThreshold = 0.4F, kActiveAxisFactor = 2;
    if (!app.sys->devices || !is_pad_enabled(app)) return {};
    const Vec2 stick = app.sys->devices->stick();
    const auto& was_pressed = app.sys->gpad_button_selected;
    const bool was_vertical = was_pressed[pad_direction::up] || was_pressed[pad_direction::down],
               was_horizontal =
                   was_pressed[pad_direction::right] || was_pressed[pad_direction::left];
    const float vertical = std::abs(stick.y) * (was_vertical ? kActiveAxisFactor : 1);
    const float horizontal = std::abs(stick.x) * (was_horizontal ? kActiveAxisFactor : 1);
    const bool is_vertical = allow_diagonal || vertical >= horizontal,
               is_horizontal = allow_diagonal || vertical < horizontal;
    return {is_vertical && stick.y > kStickThreshold, is_horizontal && stick.x > kStickThreshold,
            is_vertical && stick.y < -kStickThreshold, is_horizontal && stick.x < -kStickThreshold};
}

}  // namespace

void gpad_key_event_chk(GameLib& app, bool can_walk) {
    const auto is_down = [&](Button button) {
        return Input_GetButton(app, button) || Input_GetButtonDown(app, button);
    };
    constexpr std::array kDirectionButtons{Button::up, Button::right, Button::down, Button::left};
    const std::array stick = stick_directions(app, can_walk && !app.sys->dim_key_flg);
    for (std::size_t i = 0; i < stick.size(); ++i)
        gpad_setState(app, static_cast<int>(i), stick[i] || is_down(kDirectionButtons[i]));
    constexpr int8_t kNotPressed = -1;
    for (std::size_t i = 0; i < kButtonFunctions.size(); ++i) {
        // The button's function may change while it is held, so `logical_button` stores which
        // logical button to release.
        int8_t& logical_button = app.sys->logical_button[i];
        const bool was_pressed = logical_button != kNotPressed,
                   is_pressed = is_down(kButtonFunctions[i].button);
        if (is_pressed == was_pressed) continue;
        if (is_pressed)
            logical_button =
                static_cast<int8_t>(get(app, saved::gamepad_buttons[kButtonFunctions[i].function]));
        gpad_setState(app, logical_button, is_pressed);
        if (!is_pressed) logical_button = kNotPressed;
    }
}

HeldKeys gpad_joy_data_get(const GameLib& app, int button) {
    if (button < 0 || !app.sys->gpad_button_selected[button]) return {};
    if (button < pad_direction::count) return {SYSDAT::gpad_joy_tbl[button].keys};
    const int function = assigned_function(app, button);
    if (function < 0) return {};
    enum Request : int { kNone, kKeys, kStepKeys };  // see `icase_joy_act_req`
    const int request = app.sys->gpad_joy_act[button];
    if (function >= kFirstRequestedFunction && request == kNone) return {};
    const PadKeys row = SYSDAT::gpad_joy_tbl[pad_direction::count + function];
    if (row.keys == kBackKey) return {.presses_back = true};
    return {request == kStepKeys ? row.step_keys : row.keys};
}

HeldKeys gpad_joy_data_get(const GameLib& app) {
    HeldKeys all;
    for (int button = 0; button < PadLayer::kButtons; ++button) {
        const HeldKeys button_keys = gpad_joy_data_get(app, button);
        all.bits |= button_keys.bits;
        all.presses_back |= button_keys.presses_back;
    }
    return all;
}

void icase_joy_act_req(GameLib& app, int function, int type) {
    const int button = get(app, saved::gamepad_buttons[function - kFirstFunctionByte]);
    if (button < pad_direction::count || button >= PadLayer::kButtons) return;
    app.sys->gpad_joy_act[button] = static_cast<int8_t>(type + 1);  // 0 = no request
}

/// Returns true if no assignment was ever stored, or if the stored one leaves a function without a
/// button.
bool gpad_btn_data_init_chk(const GameLib& app) {
    std::array<int, kDefaultButtons.size()> stored{};
    for (std::size_t i = 0; i < stored.size(); ++i)
        stored[i] = get(app, saved::gamepad_buttons[static_cast<int>(i)]);
    return !std::ranges::is_permutation(stored, kDefaultButtons);
}

void gpad_btn_data_init(GameLib& app) {
    for (std::size_t i = 0; i < kDefaultButtons.size(); ++i) {
        set(app, saved::gamepad_buttons[static_cast<int>(i)], kDefaultButtons[i]);
    }
}

bool is_pad_enabled(const GameLib& app) { return get(app, saved::gamepad_on) != kPadOff; }
void set_pad_enabled(GameLib& app, bool enabled) {
    set(app, saved::gamepad_on, enabled ? kPadOn : kPadOff);
}

bool are_pad_buttons_swapped(const GameLib& app) {
    return get(app, saved::gamepad_buttons[kConfirm]) == kDefaultButtons[kGoBack];
}

bool is_confirm_on_right(const GameLib& app) {
    return are_pad_buttons_swapped(app) != has_a_on_right(app);
}

bool swap_pad_buttons(GameLib& app) {
    if (GKEY::CheckGamePad(app, rt::PadButton::south) ||
        GKEY::CheckGamePad(app, rt::PadButton::east))
        return false;
    const SavedValue confirm = saved::gamepad_buttons[kConfirm],
                     back = saved::gamepad_buttons[kGoBack];
    const int previous = get(app, confirm);
    set(app, confirm, get(app, back));
    set(app, back, previous);
    store_system_record(app);
    return true;
}

void xplay_ctrl(GameLib& app) { set(app, saved::is_using_buttons, app.sys->gpad_btn_on_cnt >= 1); }

}  // namespace seirinki
