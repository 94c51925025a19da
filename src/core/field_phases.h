#pragma once

namespace seirinki {
struct GameLib;

// Phases of the field: a map is loaded, then the party walks on it.

int new_game(GameLib& app);    ///< starts a new game in the first town
int map_change(GameLib& app);  ///< has the host load the map `place::map`
int map_load(GameLib& app);    ///< shows the loading sign until the map is ready
int field(GameLib& app);

}  // namespace seirinki
