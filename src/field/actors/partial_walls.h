#pragma once

#include <algorithm>

#include "field/actors/character_flags.h"

namespace seirinki {

// Tests whether a wall that fills only part of its cell blocks a corner of a moving character, or
// its whole body. `cell` is the top left pixel of the wall's cell, `step` the length of a step.

/// The movement of a corner of a body from one position to another.
struct CornerMove {
    int corner;
    PixelPosition from, to;
};

/// Sides of a cell along which there can be a wall.
enum class Side { top, bottom, left, right };

constexpr bool wall_blocks(Side side, const CornerMove& move, PixelPosition cell, int step) {
    const auto [x0, x1] = std::minmax(move.from.x, move.to.x);
    const auto [y0, y1] = std::minmax(move.from.y, move.to.y);
    const bool at_top = move.corner < 2, at_left = move.corner % 2 == 0;
    switch (side) {
        case Side::top:
            if (y1 >= cell.y && y0 <= cell.y + step) return true;
            return !at_top && y0 - cell.y - step <= kCellSize;
        case Side::bottom:
            if (y0 <= cell.y + kCellSize && y1 >= cell.y + kCellSize / 2) return true;
            return at_top && y0 > cell.y - kCellSize / 2 - 1;
        case Side::left:
            if (x1 >= cell.x && x0 <= cell.x + step) return true;
            return !at_left && x0 - cell.x - step <= kCellSize;
        case Side::right:
            if (x0 <= cell.x + kCellSize && x1 >= cell.x + kCellSize - 2 * step) return true;
            return at_left && x0 >= cell.x - 2 * step;
    }
    return true;
}

/// Whether a piece of wall in one corner of a cell blocks a body. `quarter` is that corner,
/// numbered like the corners of a body.
constexpr bool quarter_wall_blocks(int quarter, const PixelRect& body, PixelPosition cell,
                                   int step) {
    const PixelPosition bottom_right = {body.x + body.w - 1, body.y + body.h - 1};
    const bool right = quarter & 1, bottom = quarter & 2;
    const bool overlaps_x =
        right ? body.x <= cell.x + kCellSize && bottom_right.x >= cell.x + kCellSize - 2 * step
              : bottom_right.x >= cell.x && body.x <= cell.x + step;
    const bool overlaps_y =
        bottom ? body.y <= cell.y + kCellSize && bottom_right.y >= cell.y + kCellSize / 2
               : bottom_right.y >= cell.y && body.y <= cell.y + step;
    return overlaps_x && overlaps_y;
}

// Like the functions above, but for the shape that belongs to a terrain. They return the terrain if
// the wall blocks, else -1.
int hedge_hit_chk(const GameLib& app, int terrain, const CornerMove& move, PixelPosition cell);
int L_hit_chk(const GameLib& app, int terrain, const CornerMove& move, PixelPosition cell);
int blk_hit_chk(const GameLib& app, int terrain, const PixelRect& body, PixelPosition cell);

}  // namespace seirinki
