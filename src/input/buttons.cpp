/*
 * Answers whether a logical button is held or was just pressed, by combining one gamepad button
 * with its alternative keyboard keys. `IsButtonDownSoftKey` builds on this: it looks up which
 * button a function number belongs to and asks `Input_GetButtonDown` about it. Both tables are
 * constant and nothing is stored here, so the results depend only on the current device state and
 * flags in `app`.
 */
#include "input/buttons.h"

#include <algorithm>
#include <array>
#include <initializer_list>

#include "input/devices.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

struct ButtonBinding {
    rt::PadButton pad;
    std::array<rt::Key, 5> keys{};  ///< alternative keys for the same button
};

// The rows must stay in the order of `Button`, because `button_binding` uses the enum value as an
// index. `Button::confirm` is 4, for example, and so picks the fifth row, the south button.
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

struct SoftKeyButton {
    Button button;
    std::initializer_list<int> functions;
};
/// The buttons of the functions in `soft_key`. The functions with bare numbers aren't used yet.
constexpr std::array<SoftKeyButton, 7> kSoftKeyButtons{{
    {Button::west,
     {soft_key::to_title, 1, 13, 102, 103, 104, 105, 108, 109, 112, 115, 119, 123, 124}},
    {Button::cancel,
     {soft_key::change_leader, soft_key::close_bar, soft_key::advance_text, soft_key::cancel_choice,
      soft_key::stop_auto_battle}},
    {Button::left_shoulder, {soft_key::mini_map, 106, 120, 122, 126}},
    {Button::right_shoulder, {soft_key::change_pace, soft_key::skip_text, 121}},
    {Button::start, {soft_key::world_map}},
    {Button::confirm, {114}},
    {Button::north, {soft_key::toggle_bar}},
}};
constexpr int kLeftStickFunction = 131;  ///< only on a gamepad; not used yet

// The index isn't checked, so a new `Button` needs a row in the table as well.
const ButtonBinding& button_binding(Button button) {
    return kButtonBindings[static_cast<std::size_t>(button)];
}

}  // namespace

// `CheckGamePad` may swap south and east, so confirm can react to the east button while its
// keyboard keys stay the same.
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
    // Asks the gamepad directly instead of going through `Button::left_stick`, which would also
    // accept key P.
    if (sftKeyCheck == kLeftStickFunction)
        return GKEY::CheckGamePadDown(app, rt::PadButton::left_stick);
    // The back key counts as this function's button too. The flag is only read here, so the result
    // stays true until the flag is cleared elsewhere.
    if (sftKeyCheck == soft_key::stop_auto_battle && app.sys->sys_key_back_button) return true;
    // A number that is in no row gives false. For `mini_map`, 101, the left shoulder row matches,
    // so the left shoulder button or key L triggers it.
    return std::ranges::any_of(kSoftKeyButtons, [&](const SoftKeyButton& row) {
        return std::ranges::count(row.functions, sftKeyCheck) &&
               Input_GetButtonDown(app, row.button);
    });
}

}  // namespace seirinki
