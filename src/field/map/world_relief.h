#pragma once

#include "render/sprites.h"
#include "state/types.h"

namespace seirinki {
struct GameLib;

/// A range of cells of the map; `right` and `bottom` are one past the last cell.
struct CellRange {
    int left, top, right, bottom;
};

/// The image slot of the world's ground tiles. The same sheet contains the landscape sprites, such
/// as trees and mountains.
inline constexpr int kWorldSheet = 50;
/// Returns the rectangle of the landscape sprite at `tile` on the sheet in `kWorldSheet`. The
/// sprite is `width` x `height` tiles large. Trims `edge` pixels off each side, so that the
/// neighbouring sprite doesn't show.
Cut landscape_cut(int tile, int width, int height, int edge);

/// Returns the tile to draw as the ground of a cell. Plains have large patches of shade, and
/// continue below trees and mountains.
int world_ground(const GameLib& app, int x, int y);

/// Returns by how many frames the wave animation of a sea cell is offset. If all cells were in
/// sync, the sea would look like a repeating pattern.
int wave_offset(int x, int y);

// The landscape of the world map is generated from its ground tiles and drawn over them. `scroll`
// is the map position, in pixels, at the upper left corner of the screen.

/// Draws the flat parts of the landscape: light water along the coasts, rounded capes, flowers.
void draw_world_coasts(GameLib& app, const CellRange& visible, Vec2 scroll);

/// Draws the upright parts of the landscape: trees, rocks and overlapping mountains. Roads are
/// drawn after `draw_world_coasts` and before this function.
void draw_world_relief(GameLib& app, const CellRange& visible, Vec2 scroll);

/// Draws the parts of the landscape that hide a character whose feet are at this map position: the
/// trees of a wood that the character is in, and tall sprites in the cells below.
void draw_world_foreground(GameLib& app, Vec2 feet, Vec2 scroll);

}  // namespace seirinki
