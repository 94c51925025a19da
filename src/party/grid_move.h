#pragma once

namespace seirinki {

inline constexpr int kGridColumns = 6, kGridRows = 3;

/// Moves a character on the battle grid. Each column holds only one character, so a character who
/// is already in the target column moves to the cell that becomes free.
struct GridMove {
    int to, from;
    int mover, there;  ///< the character who moves and the one who makes room, or -1

    /// `who_at` returns the character in a cell, or -1 if it is empty.
    template <class WhoAt>
    GridMove(int to, int from, const WhoAt& who_at)
        : to(to), from(from), mover(who_at(from)), there(who_at(to)) {
        const bool other_column = (to - from) % kGridColumns != 0;
        for (int row = 0; row < kGridRows && there < 0 && other_column; ++row)
            there = who_at(row * kGridColumns + to % kGridColumns);
    }

    /// Returns the cell of a character after the move. `cell` is the character's cell before it.
    int cell_after(int character, int cell) const {
        if (character == there) return from;
        return character == mover ? to : cell;
    }
};

}  // namespace seirinki
