#pragma once

#include <algorithm>

#include "field/actors/bodies.h"

namespace seirinki {

// Tests whether a wall that fills only part of its cell blocks a corner of a moving character, or
// its whole body. `cell` is the top left pixel of the wall's cell, `step` the length of a step.

/// The movement of a corner of a body from one position to another.
struct CornerWay {
    int corner;
    Dot from, to;
};

/// Sides of a cell along which there can be a wall.
enum class Side { top, bottom, left, right };

constexpr bool wall_blocks(Side side, const CornerWay& way, Dot cell, int step) {
    const auto [x0, x1] = std::minmax(way.from.x, way.to.x);
    const auto [y0, y1] = std::minmax(way.from.y, way.to.y);
    const bool at_top = way.corner < 2, at_left = way.corner % 2 == 0;
    switch (side) {
        case Side::top:
            if (y1 >= cell.y && y0 <= cell.y + step) return true;
            return !at_top && y0 - cell.y - step <= kCell;
        case Side::bottom:
            if (y0 <= cell.y + kCell && y1 >= cell.y + kCell / 2) return true;
            return at_top && y0 > cell.y - kCell / 2 - 1;
        case Side::left:
            if (x1 >= cell.x && x0 <= cell.x + step) return true;
            return !at_left && x0 - cell.x - step <= kCell;
        case Side::right:
            if (x0 <= cell.x + kCell && x1 >= cell.x + kCell - 2 * step) return true;
            return at_left && x0 >= cell.x - 2 * step;
    }
    return true;
}

/// Whether a piece of wall in one corner of a cell blocks a body. `quarter` is that corner,
/// numbered like the corners of a body.
constexpr bool piece_blocks(int quarter, const Body& body, Dot cell, int step) {
    const Dot last = {body.x + body.w - 1, body.y + body.h - 1};
    const bool right = quarter & 1, bottom = quarter & 2;
    const bool across = right ? body.x <= cell.x + kCell && last.x >= cell.x + kCell - 2 * step
                              : last.x >= cell.x && body.x <= cell.x + step;
    const bool down = bottom ? body.y <= cell.y + kCell && last.y >= cell.y + kCell / 2
                             : last.y >= cell.y && body.y <= cell.y + step;
    return across && down;
}

// Like the functions above, but for the shape that belongs to a land rank. They return the rank if
// the wall blocks, else -1.
int hedge_hit_chk(const GameLib& app, int rank, const CornerWay& way, Dot cell);
int L_hit_chk(const GameLib& app, int rank, const CornerWay& way, Dot cell);
int blk_hit_chk(const GameLib& app, int rank, const Body& body, Dot cell);

}  // namespace seirinki
