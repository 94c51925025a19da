#pragma once

#include <cstdint>
#include <span>

namespace seirinki {
struct GameLib;

/// Gives every tile a rank, sorted by kind of land, so that each kind is a range of ranks (see
/// field/actors/land.h). `lands` holds the kind of each tile; a value that is 34 higher marks a
/// variant of the kind.
void rank_tiles(GameLib& app, std::span<const std::int8_t> lands);

}  // namespace seirinki
