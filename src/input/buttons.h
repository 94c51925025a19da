#pragma once

namespace seirinki {
struct GameLib;

/// The buttons of a gamepad, which can also be pressed on the keyboard. The comments list the
/// gamepad button (if its name differs) and the keyboard keys. The analog stick is read in
/// `input/gamepad.cpp`.
enum class Button {
    up,
    down,
    right,
    left,
    confirm,         ///< south button; keys A, Enter, Space, Z
    cancel,          ///< east button; key B
    west,            ///< key X
    north,           ///< key C
    right_shoulder,  ///< key R
    left_shoulder,   ///< key L
    left_stick,      ///< key P
    right_stick,     ///< key M
    select,          ///< key H
    start,           ///< no keyboard key
};

bool Input_GetButton(const GameLib& app, Button button);      ///< held
bool Input_GetButtonDown(const GameLib& app, Button button);  ///< pressed in this frame

/// Functions that a screen assigns to buttons. Only the functions that the game uses are named
/// here; the numbers go up to 131.
namespace soft_key {
enum : int {
    change_leader = 100,
    mini_map = 101,
    change_pace = 107,
    world_map = 111,
    to_title = 113,
    close_bar = 116,
    advance_text = 117,
    toggle_bar = 118,
    skip_text = 125,
    cancel_choice = 129,
    stop_auto_battle = 130,
};
}
/// Whether the button for the function `sftKeyCheck` was pressed in this frame. Always false when
/// `isCheck` is false.
bool IsButtonDownSoftKey(const GameLib& app, int sftKeyCheck, bool isCheck = true);

}  // namespace seirinki
