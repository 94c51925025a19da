#pragma once

#include "common/numbers.h"

namespace seirinki {
struct GameLib;

/// Reads what a map has besides its layers: lights, rails, floors that travel, where one
/// falls, tints and weather.
void read_spots(GameLib& app, MapNo map);
/// Tints and weather of the map one is on, as the story stands by now: a night may be over. Behind
/// a closed screen its lamps go, too.
void read_air(GameLib& app);

}  // namespace seirinki
