#pragma once

namespace seirinki {
struct GameLib;
}

namespace seirinki::XdGUI {

/// Names the classes of the stock dialogs.
void add_dialogs(GameLib& app);

}  // namespace seirinki::XdGUI
