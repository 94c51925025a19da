#pragma once

namespace seirinki {
struct GameLib;

/// Reads what a map has besides its layers: lights, rails, floors that travel, and where one falls.
void read_spots(GameLib& app, int map);

}  // namespace seirinki
