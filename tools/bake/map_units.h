#pragma once

#include <array>

#include "bake/drawings.h"

namespace bake {

// Positions and sizes on a map are in cells or in half cells. Each cell consists of four quarters,
// which are half a cell wide and high.

constexpr int to_half_cells(int cells) { return 2 * cells; }
constexpr Box to_half_cells(const Box& cells) {
    return {2 * cells.x, 2 * cells.y, 2 * cells.width, 2 * cells.height};
}
/// Returns the cell to which a half cell belongs.
constexpr int to_cell(int half_cell) { return half_cell / 2; }

/// A quarter of a cell.
struct Quarter {
    int right = 0;  ///< 0 or 1
    int low = 0;    ///< 0 or 1

    /// Returns the quarter's number: upper left, upper right, lower left, lower right.
    constexpr int index() const { return 2 * low + right; }
    /// Return the direction of the neighbouring cells that this quarter touches.
    constexpr int dx() const { return right ? 1 : -1; }
    constexpr int dy() const { return low ? 1 : -1; }
};
constexpr std::array<Quarter, 4> kQuarters{{{0, 0}, {1, 0}, {0, 1}, {1, 1}}};

}  // namespace bake
