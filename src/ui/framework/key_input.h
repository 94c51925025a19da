#pragma once

namespace seirinki {
struct GameLib;
}

namespace seirinki::XdGUI::Bridge::KeyInput {

enum class EKey { None = -1, Up, Down, Left, Right, Submit, Cancel, X, Y, RT, LT, Plus, Start };

/// Directions, confirm and cancel repeat while they are held; the others answer once a press.
bool IsDown(GameLib& app, EKey key);

}  // namespace seirinki::XdGUI::Bridge::KeyInput
