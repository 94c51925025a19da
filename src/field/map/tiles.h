#pragma once

#include "common/numbers.h"

namespace seirinki {
struct GameLib;

/// Loads the kind of land of each tile of a map, and the map's mini map.
void gctrl_map_png_set(GameLib& app, MapNo map);
/// Loads the tile sheets of a map, after its layers.
void load_tile_sheets(GameLib& app, MapNo map);

/// The tile family of the current map, 0 to 7, or -1.
int gctrl_map_png_idx_get(const GameLib& app);

/// Loads the sprite sheets of people and things, or frees them, as before a battle.
void map_chr_img_set(GameLib& app);
void map_chr_img_free(GameLib& app);  ///< nobody calls it yet

/// Whether a script has stopped the animation of tiles and people.
bool GetAnimationStopFlag(const GameLib& app);

}  // namespace seirinki
