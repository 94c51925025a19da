#pragma once

namespace seirinki {
struct GameLib;
}

namespace seirinki::XdGUI {

/// Brings the screens of a battle into line with its phase: which are open, which sleep behind a
/// later step of the same command, and whether the round button leads back. No other code opens,
/// hides or wakes them. Called once a frame, after the battle's own step. When the battle is over,
/// all of them are closed.
void follow_battle(GameLib& app);

}  // namespace seirinki::XdGUI
