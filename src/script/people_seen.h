#pragma once

#include "field/actors/bodies.h"

namespace seirinki {
struct GameLib;

/// How many people a window there would cover, in dots of the screen. The hero counts for three.
int people_seen(const GameLib& app, const Body& window);

}  // namespace seirinki
