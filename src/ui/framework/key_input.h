#pragma once

#include <cstdint>

namespace seirinki {
struct GameLib;
}

namespace seirinki::XdGUI::Bridge::KeyInput {

enum class EKey { None = -1, X, Y, RT, LT, Plus, Start };

/// Stores the keys that were pressed in an engine pass. Call after each pass: a displayed frame may
/// consist of several passes, but the screens run only once per frame and must not miss a press.
void buffer_presses(GameLib& app);

/// Whether the last press came from a gamepad, not from the keyboard.
bool is_gamepad_active(const GameLib& app);

/// Returns the keys of this frame as bits from `input/keys.h`. Arrow keys repeat while they are
/// held; confirm and cancel don't.
std::int64_t pressed_keys(GameLib& app);
/// Like `pressed_keys`, but without repeats.
std::int64_t newly_pressed_keys(GameLib& app);

/// Whether a special key was pressed. True only once per press.
bool IsDown(const GameLib& app, EKey key);

}  // namespace seirinki::XdGUI::Bridge::KeyInput
