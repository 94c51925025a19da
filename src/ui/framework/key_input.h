#pragma once

namespace seirinki {
struct GameLib;
}

namespace seirinki::XdGUI::Bridge::KeyInput {

enum class EKey { None = -1, Up, Down, Left, Right, Submit, Cancel, X, Y, RT, LT, Plus, Start };

/// Call it after each engine pass: screens run once a displayed frame and must not miss what was
/// pressed in a pass before the last.
void keep_presses(GameLib& app);

/// The last press came from a pad, not from the keyboard.
bool is_pad(const GameLib& app);

/// Directions repeat while they are held; all others answer once a press.
bool IsDown(GameLib& app, EKey key);

}  // namespace seirinki::XdGUI::Bridge::KeyInput
