#pragma once

namespace seirinki {
struct GameLib;
}

namespace seirinki::XdGUI {

/// Brings the screens of a battle into line with its phase: which are open, which sleep behind a
/// later step of the same command, and whether the round button leads back. Nobody else opens,
/// hides or wakes them. Once a frame, after the battle's own step; when the battle is over all are
/// closed.
void follow_battle(GameLib& app);

}  // namespace seirinki::XdGUI
