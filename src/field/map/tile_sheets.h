#pragma once

#include <string>

#include "state/types.h"

namespace seirinki {
struct GameLib;

inline constexpr int kLowerSheet = 50, kUpperSheet = 51;

/// Loads one of a map's two sheets of tiles. It only keeps what the map shows, for a sheet
/// has the tiles of all places of its kind. The map's layers have to be there by then.
void load_tile_sheet(GameLib& app, int image, const std::string& name);

/// Whether the quarters of a cell lie on the sheet as they are shown.
bool shown_whole(const Array<int16_t, 4>& parts);

/// Whether those of its left (0) or right (1) half do.
bool shown_as_column(const Array<int16_t, 4>& parts, int column);

/// Where a tile of the whole sheet lies on the one that was loaded.
int place_of_tile(const GameLib& app, int image, int tile);

}  // namespace seirinki
