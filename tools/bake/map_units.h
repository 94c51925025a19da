#pragma once

#include <array>

#include "bake/drawings.h"

namespace bake {

// Positions and sizes on a map are in cells or in half cells. Each cell consists of four quarters,
// which are half a cell wide and high.

/// The position of a cell. It can be used as a box that only contains this cell.
struct Cell {
    int x = 0, y = 0;
    constexpr operator Box() const { return {x, y, 1, 1}; }
};

constexpr int to_half_cells(int cells) { return 2 * cells; }
constexpr Box to_half_cells(const Box& cells) {
    return {2 * cells.x, 2 * cells.y, 2 * cells.width, 2 * cells.height};
}
/// Returns the cell to which a half cell belongs.
constexpr int to_cell(int half_cell) { return half_cell / 2; }
/// Returns the cells that a box of half cells touches.
constexpr Box touched_cells(const Box& half_cells) {
    const int x = to_cell(half_cells.x), y = to_cell(half_cells.y);
    const int right = to_cell(half_cells.x + half_cells.width + 1);
    const int bottom = to_cell(half_cells.y + half_cells.height + 1);
    return {x, y, right - x, bottom - y};
}

/// A quarter of a cell.
struct Quarter {
    int right = 0;  ///< 0 or 1
    int low = 0;    ///< 0 or 1

    /// Returns the quarter's number: upper left, upper right, lower left, lower right.
    constexpr int index() const { return 2 * low + right; }
    /// Return the direction of the neighbouring cells that this quarter touches.
    constexpr int dx() const { return right ? 1 : -1; }
    constexpr int dy() const { return low ? 1 : -1; }
    /// Return the other quarter in the same row or column.
    constexpr Quarter beside() const { return {1 - right, low}; }
    constexpr Quarter above_or_below() const { return {right, 1 - low}; }
    /// Return the half cell that is this quarter of a cell.
    constexpr int half_x(int cell_x) const { return to_half_cells(cell_x) + right; }
    constexpr int half_y(int cell_y) const { return to_half_cells(cell_y) + low; }
};
constexpr std::array<Quarter, 4> kQuarters{{{0, 0}, {1, 0}, {0, 1}, {1, 1}}};
/// Returns which quarter of its cell a half cell is.
constexpr Quarter quarter_at(int half_x, int half_y) { return {half_x % 2, half_y % 2}; }

}  // namespace bake
