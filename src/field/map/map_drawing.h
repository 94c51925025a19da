#pragma once

#include "state/types.h"

namespace seirinki {
struct GameLib;

/// Layers of the map in the order in which they are drawn; people stand between them.
enum class MapPass { ground, things, crossings, roofs };

/// Draws one pass of the current view. `MapPass::ground` also moves the view towards its target.
void gctrl_scr_map_write(GameLib& app, MapPass pass);

/// How the map covers people in half a cell.
enum class Cover {
    none,
    in_front,  ///< a roof or a treetop hides them
    behind,    ///< the upper part of something that they stand in front of
};
/// How the map covers the half cell at (x, y) of a person whose feet are at the y `feet`, all in
/// dots of the map.
Cover cover_at(const GameLib& app, int x, int y, int feet);

/// Draws a frame of the field: every view with its layers and people, clouds, and the mark of a
/// tapped place.
void gctrl_v2_ctrl_draw(GameLib& app);

/// Covers the map with a colour, except for the places that its lights reach. Returns false, and
/// draws nothing, if the map has no lights.
bool draw_map_darkness(GameLib& app, const Colour& colour);
/// Draws the coloured glow of the lights over whatever covers the map.
void draw_map_lights(GameLib& app);

// Nobody calls these yet; each says what it is for.

/// Draws black bars around the picture, for a map that is zoomed out.
void OutAreaFillRect(GameLib& app);

}  // namespace seirinki
