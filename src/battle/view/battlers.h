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

}  // namespace seirinki
