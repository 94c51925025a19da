#pragma once

#include "common/number_types.h"

namespace seirinki {
struct GameLib;

/// Loads the kind of terrain of each tile of a map, and the picture for the mini map.
void gctrl_map_png_set(GameLib& app, MapId map);
/// Loads the tile sheets of a map. Call after loading its layers.
void load_tile_sheets(GameLib& app, MapId map);

/// Returns the tile family of the current map (0 to 7), or -1 if it has none.
int gctrl_map_png_idx_get(const GameLib& app);

/// Load and free the sprite sheets of characters and objects.
void map_chr_img_set(GameLib& app);
void map_chr_img_free(GameLib& app);  ///< not called yet

/// Whether a script has stopped the animation of tiles and characters.
bool GetAnimationStopFlag(const GameLib& app);

}  // namespace seirinki
