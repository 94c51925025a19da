#pragma once

namespace seirinki {
struct GameLib;

/// Names the classes of all screens, so that they can be opened. Once, at start-up.
void add_game_screens(GameLib& app);

}  // namespace seirinki
