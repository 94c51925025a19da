#pragma once

#include <cstdint>
#include <span>

namespace seirinki {
struct GameLib;

/// Assigns a rank to every tile. Tiles are sorted by land type, so that each type is a range of
/// ranks (see field/actors/land_types.h). `lands` contains the land type of each tile. Type + 34
/// stands for the same type and gets ranks in the same range.
void rank_tiles(GameLib& app, std::span<const std::int8_t> lands);

}  // namespace seirinki
