#pragma once

#include "field/actors/character_flags.h"

namespace seirinki {
struct GameLib;

/// Returns how many people on the map a window would cover. The window's position and size are in
/// screen pixels. The player's character counts as three people.
int count_covered_people(const GameLib& app, const PixelRect& window);

}  // namespace seirinki
