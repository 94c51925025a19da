#pragma once

namespace seirinki {

inline constexpr int kGridColumns = 6, kGridRows = 3;

/// The move of a character on the grid of a formation. Each column holds one character, so the one
/// in the target cell, or else in its column, goes to the cell that becomes free.
struct GridMove {
    int to, from;
    int mover, there;  ///< characters, -1 for nobody

    /// `who_at` returns the character in a cell, -1 for none.
    template <class WhoAt>
    GridMove(int to, int from, const WhoAt& who_at)
        : to(to), from(from), mover(who_at(from)), there(who_at(to)) {
        const bool other_column = (to - from) % kGridColumns != 0;
        for (int row = 0; row < kGridRows && there < 0 && other_column; ++row)
            there = who_at(row * kGridColumns + to % kGridColumns);
    }

    /// The cell of a character after the move, if it stands in `cell` before.
    int cell_after(int character, int cell) const {
        if (character == there) return from;
        return character == mover ? to : cell;
    }
};

}  // namespace seirinki
