#pragma once

#include "render/sprites.h"
#include "state/types.h"

namespace seirinki {
struct GameLib;

/// A range of cells of the map; `right` and `bottom` are one past the last cell.
struct CellRange {
    int left, top, right, bottom;
};

/// The image slot of the world's ground tiles. The same sheet holds the drawings of its landscape,
/// such as trees and mountains.
inline constexpr int kWorldSheet = 50;
/// The part of that sheet that holds the drawing at `tile`, which is `wide` x `high` tiles large.
/// It leaves out `edge` dots on each side, which would show a little of the next drawing.
Cut landscape_cut(int tile, int wide, int high, int edge);

/// The tile that is drawn as the ground of a cell. Plains get large patches of shade, and continue
/// below trees and mountains.
int world_ground(const GameLib& app, int x, int y);

/// By how many frames the waves of a sea cell run ahead: if all cells moved in step, the sea would
/// look printed.
int world_swell(int x, int y);

// The landscape of the world map follows from its ground tiles alone and is drawn over them.
// `scroll` is the dot of the map in the picture's upper left corner.

/// Draws what lies flat on the ground: light water along the coasts, rounded capes, flowers.
void draw_world_coasts(GameLib& app, const CellRange& seen, Vec2 scroll);

/// Draws what stands on the ground: trees, rocks, and mountains that overlap. Roads are drawn
/// between these two passes.
void draw_world_relief(GameLib& app, const CellRange& seen, Vec2 scroll);

/// Draws what hides a character whose feet are at this dot of the map: the trees of a wood that the
/// character walks through, and whatever stands in the cells below and is tall enough.
void draw_world_before(GameLib& app, Vec2 feet, Vec2 scroll);

}  // namespace seirinki
