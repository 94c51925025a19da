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

/// The pixels that a wall takes up, from one side of it to the other.
struct WallSpan {
    int first, last;
    constexpr bool overlaps(int from, int to) const { return to >= first && from <= last; }
};
constexpr WallSpan wall_span(Side side, PixelPosition cell, int step) {
    switch (side) {
        case Side::top:
            return {cell.y, cell.y + step};
        case Side::bottom:
            return {cell.y + kCellSize / 2, cell.y + kCellSize};
        case Side::left:
            return {cell.x, cell.x + step};
        case Side::right:
            return {cell.x + kCellSize - 2 * step, cell.x + kCellSize};
    }
    return {};
}

/// Whether a wall along one side of a cell blocks a corner of a moving character.
constexpr bool wall_blocks(Side side, const CornerMove& move, PixelPosition cell, int step) {
    const WallSpan wall = wall_span(side, cell, step);
    const bool is_horizontal_wall = side == Side::top || side == Side::bottom;
    const auto [from, to] = is_horizontal_wall ? std::minmax({move.from.y, move.to.y})
                                               : std::minmax({move.from.x, move.to.x});
    if (wall.overlaps(from, to)) return true;
    // The wall may also be between this corner and the opposite one, which is a cell away.
    const bool is_at_top = move.corner < 2, is_at_left = move.corner % 2 == 0;
    const bool is_opposite_past_wall = from + kCellSize >= wall.first,
               is_opposite_before_wall = from - kCellSize <= wall.last;
    switch (side) {
        case Side::top:
            return !is_at_top && is_opposite_before_wall;
        case Side::bottom:
            return is_at_top && is_opposite_past_wall;
        case Side::left:
            return !is_at_left && is_opposite_before_wall;
        case Side::right:
            return is_at_left && is_opposite_past_wall;
    }
    return true;
}

/// Whether a piece of wall in one corner of a cell blocks a body. `quarter` is that corner,
/// numbered like the corners of a body.
constexpr bool quarter_wall_blocks(int quarter, const PixelRect& body, PixelPosition cell,
                                   int step) {
    const PixelPosition bottom_right = {body.x + body.w - 1, body.y + body.h - 1};
    const bool is_right = quarter & 1, is_bottom = quarter & 2;
    return wall_span(is_right ? Side::right : Side::left, cell, step)
               .overlaps(body.x, bottom_right.x) &&
           wall_span(is_bottom ? Side::bottom : Side::top, cell, step)
               .overlaps(body.y, bottom_right.y);
}

// Like the functions above, but for the shape that belongs to a terrain. They return the terrain if
// the wall blocks, else -1.
int hedge_hit_chk(const GameLib& app, int terrain, const CornerMove& move, PixelPosition cell);
int L_hit_chk(const GameLib& app, int terrain, const CornerMove& move, PixelPosition cell);
int blk_hit_chk(const GameLib& app, int terrain, const PixelRect& body, PixelPosition cell);

}  // namespace seirinki
