#pragma once

#include "common/numbers.h"

namespace seirinki {
struct GameLib;

/// Reads what a map has besides its layers: lights, rails, floors that travel, where one
/// falls, tints and weather.
void read_spots(GameLib& app, MapNo map);

}  // namespace seirinki
