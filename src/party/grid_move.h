#pragma once

namespace seirinki {

inline constexpr int kGridColumns = 6, kGridRows = 3;

/// Whether a cell (row x 6 + column) is in the front row.
constexpr bool is_front_row(int cell) { return cell < kGridColumns; }

/// Moves a character on the battle grid. Each column holds only one character, so a character who
/// is already in the target column moves to the cell that becomes free.
struct GridMove {
    int to, from;
    int mover, displaced_character;  ///< the character who moves and the one who makes room, or -1

    /// `character_at` returns the character in a cell, or -1 if it is empty.
    template <class CharacterAt>
    GridMove(int to, int from, const CharacterAt& character_at)
        : to(to), from(from), mover(character_at(from)), displaced_character(character_at(to)) {
        const bool changes_column = (to - from) % kGridColumns != 0;
        if (!changes_column) return;  // the mover is the only character in its column
        for (int row = 0; row < kGridRows && displaced_character < 0; ++row)
            displaced_character = character_at(row * kGridColumns + to % kGridColumns);
    }

    /// Returns the cell of a character after the move. `cell` is the character's cell before it.
    int cell_after(int character, int cell) const {
        if (character == displaced_character) return from;
        return character == mover ? to : cell;
    }
};

}  // namespace seirinki
