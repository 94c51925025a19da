#pragma once

#include <cstdint>
#include <span>

namespace seirinki {
struct GameLib;

/// Gives every tile a rank by its kind of land, in the order in which land is told apart: a kind is
/// then a range of ranks (see field/actors/land.h). `lands` holds the kind of each tile; 34 more
/// marks a variant.
void rank_tiles(GameLib& app, std::span<const std::int8_t> lands);

}  // namespace seirinki
