#pragma once

namespace seirinki {
struct GameLib;
}

namespace seirinki::XdGUI {

/// Updates the battle screens to the phase of the battle: which screens are open, which are asleep
/// during a later step of the same command, and whether the on-screen back key is shown. No other
/// code opens, hides or wakes these screens. Call once per frame, after the battle's own step. When
/// the battle is over, all of them are closed.
void update_battle_screens(GameLib& app);

}  // namespace seirinki::XdGUI
