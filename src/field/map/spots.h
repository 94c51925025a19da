#pragma once

namespace seirinki {
struct GameLib;

/// Reads what a map has besides its layers: lights, rails, floors that travel, where one
/// falls, tints and weather.
void read_spots(GameLib& app, int map);

}  // namespace seirinki
