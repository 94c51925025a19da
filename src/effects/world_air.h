#pragma once

#include "state/types.h"

namespace seirinki {
struct GameLib;

// What moves over the world map. `scroll` is the dot of the map in the picture's upper left corner.

/// Foam behind the party's ship.
void draw_wake(GameLib& app, Vec2 scroll);

/// Shadows of clouds over land and sea. Who flies sees the clouds, too. `seen` is the lower right
/// corner of what is seen, as `from` is the upper left one, in dots of the map.
void draw_clouds(GameLib& app, Vec2 from, Vec2 seen, Vec2 scroll);

}  // namespace seirinki
