#pragma once

#include <string>

#include "state/types.h"

namespace seirinki {
struct GameLib;

inline constexpr int kLowerSheet = 50, kUpperSheet = 51;

/// Loads one of a map's two tile sheets. Call after loading the map's layers. A sheet contains the
/// tiles for many maps; only the tiles that this map uses are kept.
void load_tile_sheet(GameLib& app, int image, const std::string& name);

/// Whether the four quarters of a cell are arranged on the sheet exactly as in the cell, so that
/// the cell can be drawn in one piece.
bool is_whole_on_sheet(const Array<int16_t, 4>& quarters);

/// Like `is_whole_on_sheet`, but for the two quarters in the left (0) or right (1) half of the
/// cell.
bool is_column_on_sheet(const Array<int16_t, 4>& quarters, int column);

/// Converts a tile number of the complete sheet to its number on the reduced sheet that was loaded.
int loaded_tile(const GameLib& app, int image, int tile);

}  // namespace seirinki
