#pragma once

#include "state/types.h"

namespace seirinki {
struct GameLib;

// Foam and clouds on the world map. `scroll` is the dot of the map in the picture's upper left
// corner.

/// Draws the foam behind the party's ship.
void draw_wake(GameLib& app, Vec2 scroll);

/// Draws the shadows of clouds over land and sea and, for a party in the airship, the clouds
/// themselves. `from` and `seen` are the upper left and the lower right corner of the visible part
/// of the map, in dots.
void draw_clouds(GameLib& app, Vec2 from, Vec2 seen, Vec2 scroll);

}  // namespace seirinki
