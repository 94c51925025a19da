#pragma once

namespace seirinki {
struct GameLib;

/// Draws the items that enemies have dropped, where each enemy fell, and moves them on. The items
/// fly to the party when another enemy takes that place or the battle is won. If the player has
/// chosen so in the options, they disappear after a short time instead. `layer` is the layer of the
/// scene.
void animate_dropped_items(GameLib& app, int layer);

}  // namespace seirinki
