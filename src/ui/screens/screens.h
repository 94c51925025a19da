#pragma once

namespace seirinki {
struct GameLib;

/// Registers the classes of all screens, so that they can be opened. Called once, at start-up.
void add_game_screens(GameLib& app);

}  // namespace seirinki
