#pragma once

#include "state/types.h"

namespace seirinki {
struct GameLib;

/// Layers of the map in the order in which they are drawn; people stand between them.
enum class MapPass { ground, things, crossings, roofs };

/// Draws one pass of the current view. The ground also moves the view towards its target.
void gctrl_scr_map_write(GameLib& app, MapPass pass);

/// What is drawn over people in the half cell at a place of the map, in dots.
enum class Cover {
    none,
    in_front,  ///< a roof or a tree top between them and us
    behind,    ///< the upper part of what they stand in front of
};
Cover cover_at(const GameLib& app, int x, int y, int feet);

/// One frame of the field: every view with its layers and people, clouds, and the tap's mark.
void gctrl_v2_ctrl_draw(GameLib& app);

/// Covers the map with a colour, but for the places that its lights reach. False when there are
/// none.
bool draw_map_darkness(GameLib& app, const Colour& colour);
/// The colours of the lights, over whatever covers the map.
void draw_map_lights(GameLib& app);

// Nobody calls these yet; each says what it is for.

/// Black bars around the picture where the map is seen from further away.
void OutAreaFillRect(GameLib& app);

}  // namespace seirinki
