#pragma once

#include "state/types.h"

namespace seirinki {
struct GameLib;

/// Drawing passes of the map, in drawing order. Characters are drawn between them.
enum class MapPass { ground, objects, crossings, roofs };

/// Draws one pass of the current view. `MapPass::ground` also moves the view towards its target.
void gctrl_scr_map_write(GameLib& app, MapPass pass);

/// How the map covers the part of a character that is in one half cell.
enum class Cover {
    none,
    in_front,  ///< a roof or a treetop hides the character
    behind,    ///< the upper part of an object behind the character
};
/// Returns how the map covers a character in the half cell at (x, y). `feet` is the y position of
/// the character's feet. All values are in map pixels.
Cover cover_at(const GameLib& app, int x, int y, int feet);

/// Draws a frame of the field: every view with its layers and characters, the clouds, and the
/// marker at the tapped position.
void gctrl_v2_ctrl_draw(GameLib& app);

/// Covers the map with a colour, except where its lights shine. Returns false and draws nothing if
/// the map has no lights.
bool draw_map_darkness(GameLib& app, const Colour& colour);
/// Draws the coloured glow of the map's lights. Call after the darkness has been drawn.
void draw_map_lights(GameLib& app);

// Not called yet: the function below.

/// Draws black bars around the map when it is zoomed out.
void OutAreaFillRect(GameLib& app);

}  // namespace seirinki
