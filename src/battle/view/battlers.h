#pragma once

namespace seirinki {
struct GameLib;

// Drawing the battlers.

/// Has all visible battlers and their shadows drawn on the current layer, nearer ones in front of
/// those behind them. Also updates where their feet are on the screen (`btl_chr_down_x`,
/// `btl_chr_down_y`).
void BtlChrObjDraw(GameLib& app);

/// The depth band, 0 to 5, of a battler at depth `z`. A higher band is painted over a lower one.
int ObjectSortingLayerLineIdxGet(float z);

/// The order in which a battle is painted: layers from `ground` to `top`, with those of the
/// battlers in between; and within a battler's layer its shadow, its figure, and what lies in front
/// of it.
namespace paint {
inline constexpr int ground = 0, top = 100;
inline constexpr int shadow = 0, figure = 1000, before_figure = 1001;
}  // namespace paint

}  // namespace seirinki
