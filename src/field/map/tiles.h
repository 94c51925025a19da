#pragma once

#include "common/numbers.h"

namespace seirinki {
struct GameLib;

/// Loads the kinds of a map's land, and its mini map.
void gctrl_map_png_set(GameLib& app, MapNo map);
/// Loads its tile sheets, once its layers are there.
void load_tile_sheets(GameLib& app, MapNo map);

/// The tile family of the current map, 0 to 7, or -1.
int gctrl_map_png_idx_get(const GameLib& app);

/// Loads the sheets of people and things; frees them before a battle.
void map_chr_img_set(GameLib& app);
void map_chr_img_free(GameLib& app);  ///< nobody calls it yet

/// Scripts can let tiles and people stand still.
bool GetAnimationStopFlag(const GameLib& app);

}  // namespace seirinki
