#include "input/pad.h"

#include <algorithm>
#include <array>

#include "input/buttons.h"
#include "input/keys.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

constexpr int kFirstFunctionByte = 102;
constexpr std::array kDefaultButtons{9, 11, 4, 8, 10, 7, 5};

/// What each of the seven functions sends. Those on request send the bits that the screen asks for.
struct Function {
    std::int64_t bits = 0, other_bits = 0;
    bool back = false;
    bool on_request = false;
};
constexpr std::int64_t bit(int key) { return std::int64_t{1} << key; }
constexpr std::array<Function, 7> kFunctions{{
    {kSelect},
    {0, 0, true},
    {},
    {kSoft2, kSoft2, false, true},
    {bit(39), bit(27), false, true},
    {bit(KEY_DIR_0), bit(27), false, true},
    {bit(KEY_DIR_1), 0, false, true},
}};
constexpr std::array kDirectionBits{kUp, kRight, kDown, kLeft};

/// Which function each hardware button has.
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
    for (int i = 0; i < static_cast<int>(kFunctions.size()); ++i) {
        if (get(app, place::gamepad_buttons[i]) == button) return i;
    }
    return -1;
}

void press(GameLib& app, int button) {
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

void set_button(GameLib& app, int button, bool down) {
    if (button < 0 || button >= PadLayer::kButtons) return;
    if (app.sys->gpad_button_selected[button] == down) return;
    app.sys->gpad_button_selected[button] = down;
    if (down) {
        press(app, button);
    } else if (std::ranges::none_of(app.sys->gpad_button_selected,
                                    [](bool held) { return held; })) {
        app.sys->sys_key_flg = MenuCursor::Button::released;
    }
}

}  // namespace

void gpad_key_event_chk(GameLib& app) {
    const auto down = [&](Button button) {
        return Input_GetButton(app, button) || Input_GetButtonDown(app, button);
    };
    constexpr std::array kDirectionButtons{Button::up, Button::right, Button::down, Button::left};
    for (int i = 0; i < 4; ++i) set_button(app, i, down(kDirectionButtons[i]));
    for (const Wired& wired : kWired) {
        set_button(app, get(app, place::gamepad_buttons[wired.function]), down(wired.button));
    }
    app.sys->gpad_active = true;
}

PadKeys gpad_joy_data_get(const GameLib& app, int button) {
    if (button < 0 || !app.sys->gpad_button_selected[button]) return {};
    if (button < 4) return {kDirectionBits[button]};
    const int number = function_of(app, button);
    if (number < 0) return {};
    const Function& function = kFunctions[number];
    const int asked = app.sys->gpad_joy_act[button];
    if (function.on_request && !asked) return {};
    return {asked == 2 ? function.other_bits : function.bits, function.back};
}

PadKeys gpad_joy_data_get(const GameLib& app) {
    PadKeys all;
    for (int button = 0; button < PadLayer::kButtons; ++button) {
        const PadKeys one = gpad_joy_data_get(app, button);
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

bool gpad_btn_data_init_chk(const GameLib& app) {
    for (std::size_t i = 0; i < kDefaultButtons.size(); ++i) {
        if (get(app, place::gamepad_buttons[static_cast<int>(i)]) == 0) return true;
    }
    return false;
}

void gpad_btn_data_init(GameLib& app) {
    for (std::size_t i = 0; i < kDefaultButtons.size(); ++i) {
        set(app, place::gamepad_buttons[static_cast<int>(i)], kDefaultButtons[i]);
    }
}

void xplay_ctrl(GameLib& app) { set(app, place::keys_in_use, app.sys->gpad_btn_on_cnt >= 1); }

}  // namespace seirinki
