#pragma once

#include "state/types.h"

namespace seirinki {
struct GameLib;

// Foam and clouds on the world map. `scroll` is the map position, in pixels, at the upper left
// corner of the screen.

/// Draws the foam behind the party's ship.
void draw_wake(GameLib& app, Vec2 scroll);

/// Draws the shadows of clouds on land and sea and, if the party is in the airship, the clouds
/// themselves. `top_left` and `bottom_right` are the upper left and lower right corners of the
/// visible part of the map, in pixels.
void draw_clouds(GameLib& app, Vec2 top_left, Vec2 bottom_right, Vec2 scroll);

}  // namespace seirinki
