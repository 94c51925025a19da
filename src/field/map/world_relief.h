#pragma once

#include "render/sprites.h"
#include "state/types.h"

namespace seirinki {
struct GameLib;

/// Cells of the map, the last ones no more.
struct CellRange {
    int left, top, right, bottom;
};

/// The sheet of the world's ground holds its landscape as well. Where a drawing lies there, so many
/// tiles wide and high, without the dots that would take a little of the next one.
inline constexpr int kWorldSheet = 50;
Cut landscape_cut(int tile, int wide, int high, int edge);

/// The tile that is shown for the ground of a cell: plains lie in wide patches of shade, and go on
/// below what stands on them.
int world_ground(const GameLib& app, int x, int y);

/// By how many frames the sea of a cell is ahead: waves in step look printed.
int world_swell(int x, int y);

// What makes a landscape of the world's cells follows from the ground alone and lies over it.
// `scroll` is the dot of the map in the picture's upper left corner.

/// What lies flat: light water along the coasts, capes without corners, flowers.
void draw_world_coasts(GameLib& app, const CellRange& seen, Vec2 scroll);

/// What stands on it: trees, rocks, mountains that overlap. Roads lie between the two.
void draw_world_relief(GameLib& app, const CellRange& seen, Vec2 scroll);

/// What stands before somebody whose feet are at this dot of the map: trees of the wood through
/// which they walk, and whatever rises behind them from the cells below.
void draw_world_before(GameLib& app, Vec2 feet, Vec2 scroll);

}  // namespace seirinki
