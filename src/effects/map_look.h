#pragma once

namespace seirinki {
struct GameLib;

// Light that shines over its edges: every map and every battle's background has its own. With the
// quality option at low there is none.

/// Takes the look of the current map; in every drawn field frame.
void ImageEffectSet(GameLib& app);
/// After a map was loaded or the quality option has changed.
void ImageEffectRset(GameLib& app);
void ImageEffectOff(GameLib& app);

/// The look of a battle's background, and its end: the next field frame takes the map's again.
void BtlBloomOn(GameLib& app, int background);
void forget_bloom(GameLib& app);

/// Hide it for a while, for instance under a menu, and show it again.
void MapBloomOff(GameLib& app);
void MapBloomOn(GameLib& app);

}  // namespace seirinki
