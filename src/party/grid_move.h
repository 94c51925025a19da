#pragma once

namespace seirinki {

inline constexpr int kGridColumns = 6, kGridRows = 3;

/// Somebody moves on the grid of a formation. Each column holds one, so whoever is there, or else
/// in that column, goes to the cell that becomes free.
struct GridMove {
    int to, from;
    int mover, there;  ///< characters, -1 for nobody

    /// `who_at` says who stands in a cell.
    template <class WhoAt>
    GridMove(int to, int from, const WhoAt& who_at)
        : to(to), from(from), mover(who_at(from)), there(who_at(to)) {
        const bool other_column = (to - from) % kGridColumns != 0;
        for (int row = 0; row < kGridRows && there < 0 && other_column; ++row)
            there = who_at(row * kGridColumns + to % kGridColumns);
    }

    /// Where somebody stands afterwards, who is in `cell` now.
    int cell_after(int character, int cell) const {
        if (character == there) return from;
        return character == mover ? to : cell;
    }
};

}  // namespace seirinki
