#pragma once

#include "field/actors/bodies.h"

namespace seirinki {
struct GameLib;

/// Returns how many people on the map a window would cover; its position and size are in dots of
/// the screen. The character whom the player moves counts as three.
int people_seen(const GameLib& app, const Body& window);

}  // namespace seirinki
