#pragma once

namespace seirinki {
struct GameLib;
}

namespace seirinki::XdGUI {

/// Registers the classes of the standard dialogs.
void add_dialogs(GameLib& app);

}  // namespace seirinki::XdGUI
