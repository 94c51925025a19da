#pragma once

namespace seirinki {
struct GameLib;

/// Buttons by what they do, each a pad button or the key in its place.
enum class Button {
    up,
    down,
    right,
    left,
    confirm,         ///< south, A, Enter
    cancel,          ///< east, B
    west,            ///< X
    north,           ///< C
    right_shoulder,  ///< R
    left_shoulder,   ///< L
    left_stick,      ///< P
    right_stick,     ///< M
    select,          ///< H
    start,           ///< pad only
};

bool Input_GetButton(const GameLib& app, Button button);      ///< held
bool Input_GetButtonDown(const GameLib& app, Button button);  ///< went down in this frame

/// Whether the button for a function of the current screen went down; the functions are numbered
/// 1 to 131. Nothing when `isCheck` is false.
bool IsButtonDownSoftKey(const GameLib& app, int sftKeyCheck, bool isCheck = true);

}  // namespace seirinki
