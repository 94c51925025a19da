#pragma once

#include "common/numbers.h"

namespace seirinki {
struct GameLib;

/// Plays the map's music, or what a script has asked for in its place: 99 is silence. That counts
/// once.
void map_bgm_req_set(GameLib& app);
/// The music of a map when no story changes it.
int map_bgm_no_get(MapNo map);

}  // namespace seirinki
