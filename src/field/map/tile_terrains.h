#pragma once

#include <cstdint>
#include <span>

namespace seirinki {
struct GameLib;

/// Assigns a terrain to every tile. Tiles are sorted by kind, so that each kind is a range of
/// terrains (see field/actors/terrain.h). `kinds` contains the kind of each tile. Kind + 34
/// stands for the same kind and gets terrains in the same range.
void assign_terrains(GameLib& app, std::span<const std::int8_t> kinds);

}  // namespace seirinki
