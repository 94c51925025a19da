#include "input/buttons.h"

#include <algorithm>
#include <array>

#include "input/devices.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

struct ButtonBinding {
    rt::PadButton pad;
    std::array<rt::Key, 5> keys{};  ///< alternative keys for the same button
};

constexpr std::array<ButtonBinding, 14> kButtonBindings{{
    {rt::PadButton::up, {rt::Key::up}},
    {rt::PadButton::down, {rt::Key::down}},
    {rt::PadButton::right, {rt::Key::right}},
    {rt::PadButton::left, {rt::Key::left}},
    {rt::PadButton::south,
     {rt::Key::a, rt::Key::enter, rt::Key::pad_enter, rt::Key::space, rt::Key::z}},
    {rt::PadButton::east, {rt::Key::b}},
    {rt::PadButton::west, {rt::Key::x}},
    {rt::PadButton::north, {rt::Key::c}},
    {rt::PadButton::right_shoulder, {rt::Key::r}},
    {rt::PadButton::left_shoulder, {rt::Key::l}},
    {rt::PadButton::left_stick, {rt::Key::p}},
    {rt::PadButton::right_stick, {rt::Key::m}},
    {rt::PadButton::select, {rt::Key::h}},
    {rt::PadButton::start},
}};

const ButtonBinding& button_binding(Button button) {
    return kButtonBindings[static_cast<std::size_t>(button)];
}

}  // namespace

bool Input_GetButton(const GameLib& app, Button button) {
    const ButtonBinding& binding = button_binding(button);
    const auto is_held = [&](rt::Key key) { return GKEY::GetKey(app, key); };
    return GKEY::CheckGamePad(app, binding.pad) || std::ranges::any_of(binding.keys, is_held);
}

bool Input_GetButtonDown(const GameLib& app, Button button) {
    const ButtonBinding& binding = button_binding(button);
    const auto is_pressed = [&](rt::Key key) { return GKEY::GetKeyDown(app, key); };
    return GKEY::CheckGamePadDown(app, binding.pad) ||
           std::ranges::any_of(binding.keys, is_pressed);
}

bool IsButtonDownSoftKey(const GameLib& app, int sftKeyCheck, bool isCheck) {
    if (!isCheck) return false;
    const auto is_pressed = [&](Button button) { return Input_GetButtonDown(app, button); };
    switch (sftKeyCheck) {
        case 1:
        case 13:
        case 102:
        case 103:
        case 104:
        case 105:
        case 108:
        case 109:
        case 112:
        case 113:
        case 115:
        case 119:
        case 123:
        case 124:
            return is_pressed(Button::west);
        case 100:
        case 116:
        case 117:
        case 129:
            return is_pressed(Button::cancel);
        case 130:
            return is_pressed(Button::cancel) || app.sys->sys_key_back_button;
        case 101:
        case 106:
        case 120:
        case 122:
        case 126:
            return is_pressed(Button::left_shoulder);
        case 107:
        case 121:
        case 125:
            return is_pressed(Button::right_shoulder);
        case 111:
            return is_pressed(Button::start);
        case 114:
            return is_pressed(Button::confirm);
        case 118:
            return is_pressed(Button::north);
        case 131:
            return GKEY::CheckGamePadDown(app, rt::PadButton::left_stick);
        default:
            return false;
    }
}

}  // namespace seirinki
