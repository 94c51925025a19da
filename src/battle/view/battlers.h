#pragma once

namespace seirinki {
struct GameLib;

// Battlers in the picture.

/// Asks for everybody who is seen, with their shadows, on the current layer, and finds out where
/// their feet are on the screen (`btl_chr_down_x`, `btl_chr_down_y`). Whoever stands nearer covers
/// those behind.
void BtlChrObjDraw(GameLib& app);

/// The paint layer of a battler that stands so deep in the picture, as one of six bands.
int ObjectSortingLayerLineIdxGet(float z);

/// How a battle is painted: layers from the ground to the top, a few of them for the fighters; on a
/// fighter's layer its shadow, the figure, and what lies before it.
namespace paint {
inline constexpr int ground = 0, top = 100;
inline constexpr int shadow = 0, figure = 1000, before_figure = 1001;
}  // namespace paint

}  // namespace seirinki
