#pragma once

#include <cstdint>

namespace seirinki {
struct GameLib;
}

namespace seirinki::XdGUI::Bridge::KeyInput {

enum class EKey { None = -1, X, Y, RT, LT, Plus, Start };

/// Remembers the keys that were pressed in an engine pass. To be called after each pass: a
/// displayed frame may have several, but screens run only once in it and must not miss a press.
void keep_presses(GameLib& app);

/// Whether the last press came from a pad and not from the keyboard.
bool is_pad(const GameLib& app);

/// Returns the keys of this frame as bits of `input/keys.h`: directions, which repeat while they
/// are held, and confirm and cancel, which don't.
std::int64_t keys_now(GameLib& app);
/// The same without repeats.
std::int64_t new_keys(GameLib& app);

/// Whether a special key was pressed; true once for each press.
bool IsDown(const GameLib& app, EKey key);

}  // namespace seirinki::XdGUI::Bridge::KeyInput
