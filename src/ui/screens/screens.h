#pragma once

namespace seirinki {
struct GameLib;

/// Registers the classes of all screens, so that they can be opened. Call once, at startup.
void add_game_screens(GameLib& app);

}  // namespace seirinki
