#pragma once

namespace seirinki {
struct GameLib;

// Phases of the field: a map is loaded, then the party walks on it.

int new_game(GameLib& app);    ///< starts a new game in the first town
int map_change(GameLib& app);  ///< lets the host load the map that the saved numbers name
int map_load(GameLib& app);    ///< black until it stands
int field(GameLib& app);

}  // namespace seirinki
