#pragma once

namespace seirinki {
struct GameLib;

/// Draws the items that enemies have dropped, where each enemy fell. They fly to the party when
/// another enemy takes that place or the battle is won; if the player has chosen so in the options,
/// they soon vanish instead. `layer` is that of the scene.
void draw_dropped(GameLib& app, int layer);

}  // namespace seirinki
