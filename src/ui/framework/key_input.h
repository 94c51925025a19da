#pragma once

#include <cstdint>

namespace seirinki {
struct GameLib;
}

namespace seirinki::XdGUI::Bridge::KeyInput {

enum class EKey { None = -1, X, Y, RT, LT, Plus, Start };

/// Call it after each engine pass: screens run once a displayed frame and must not miss what was
/// pressed in a pass before the last.
void keep_presses(GameLib& app);

/// The last press came from a pad, not from the keyboard.
bool is_pad(const GameLib& app);

/// Directions, which repeat while they are held, and what decides, as bits of `input/keys.h`.
std::int64_t keys_now(GameLib& app);
/// The same without repeats.
std::int64_t new_keys(GameLib& app);

/// Keys with a task of their own, once a press.
bool IsDown(const GameLib& app, EKey key);

}  // namespace seirinki::XdGUI::Bridge::KeyInput
