#pragma once

#include "common/number_types.h"

namespace seirinki {
struct GameLib;

// Reads the layers of a map: tiles with their terrains (see tile_terrains.h), heights, scroll areas,
// warps. Layers that are missing or corrupted become empty.

void gctrl_map_ptn_tbl_get(GameLib& app, MapId map);  ///< base layer and its size
void map_ex_ptn_tbl_get(GameLib& app, MapId map);     ///< the layers above it, crossings, rails
void map_emy_tbl_get(GameLib& app, MapId map);        ///< the encounter area of each cell
void gctrl_map_height_get(GameLib& app, MapId map);
void gctrl_map_stop_get(GameLib& app, MapId map);
void gctrl_map_worp_get(GameLib& app, MapId map);
void read_box_cells(GameLib& app, MapId map);  ///< the cells with treasure boxes

}  // namespace seirinki
