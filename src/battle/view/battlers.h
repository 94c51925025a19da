#pragma once

namespace seirinki {
struct GameLib;

// Drawing of the battlers.

/// Draws all visible battlers and their shadows on the current layer, nearer ones in front of those
/// behind them. Also updates the positions of their feet on the screen (`btl_chr_down_x`,
/// `btl_chr_down_y`).
void BtlChrObjDraw(GameLib& app);

/// Returns the depth band, 0 to 5, of a battler at depth `z`. A higher band is drawn over a lower
/// one.
int ObjectSortingLayerLineIdxGet(float z);

/// The drawing order of a battle: layers from `ground` to `top`, with those of the battlers in
/// between. Within a battler's layer, the order is its shadow, its figure, and anything in front of
/// it.
namespace draw_order {
inline constexpr int ground = 0, top = 100;
inline constexpr int shadow = 0, figure = 1000, in_front = 1001;
}  // namespace draw_order

}  // namespace seirinki
