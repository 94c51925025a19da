#pragma once

#include <string>

#include "state/types.h"

namespace seirinki {
struct GameLib;

inline constexpr int kLowerSheet = 50, kUpperSheet = 51;

/// Loads one of a map's two tile sheets, after the map's layers. A sheet has the tiles of all
/// places of its kind; only those that the map shows are kept.
void load_tile_sheet(GameLib& app, int image, const std::string& name);

/// Whether the four quarters of a cell lie side by side on the sheet just as the cell shows them,
/// so that it can be drawn in one piece.
bool shown_whole(const Array<int16_t, 4>& parts);

/// The same for the two quarters of the cell's left (0) or right (1) half.
bool shown_as_column(const Array<int16_t, 4>& parts, int column);

/// The number that a tile of the complete sheet has on the reduced sheet that was loaded.
int place_of_tile(const GameLib& app, int image, int tile);

}  // namespace seirinki
