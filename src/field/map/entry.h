#pragma once

#include "common/numbers.h"

namespace seirinki {
struct GameLib;

// How a map comes into view. It stays covered until its script has done its first step, so that a
// scene can set the stage; scripts can also ask for a map without its name, or without the party.

/// Before the change to a map.
void checkMapInEveTyp(GameLib& app, MapNo map);
/// The script has begun: unless a scene covers the map itself, it opens.
void SetDisableAutoEveFadeOutStart(GameLib& app);
/// A message goes on: a party that was hidden at the entry is there again.
void clearMapInEveTyp(GameLib& app);

/// The map stays covered, or is free, as was asked before it was loaded.
void begin_covered(GameLib& app);

}  // namespace seirinki
