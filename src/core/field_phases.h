#pragma once

namespace seirinki {
struct GameLib;

// Phases of the field: a map is loaded, then the party walks on it.

int start_new_game(GameLib& app);  ///< starts a new game in the first town
int start_map_load(GameLib& app);  ///< has the host load the map `saved::map`
int run_map_load(GameLib& app);    ///< shows the loading sign until the map is ready
int run_field(GameLib& app);

}  // namespace seirinki
