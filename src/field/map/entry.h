#pragma once

#include "common/numbers.h"

namespace seirinki {
struct GameLib;

// How a map appears after a change of maps. The screen stays covered until the map's script has
// done its first step, so that a scene can place its people unseen. Scripts can also have a map
// appear without its name, or without the party.

/// Prepares the change to a map: applies the way in which a script wants it to appear, or else
/// keeps the screen covered until the map's script has begun.
void checkMapInEveTyp(GameLib& app, MapNo map);
/// Uncovers the screen once the map's script has begun, unless a scene itself has covered it.
void SetDisableAutoEveFadeOutStart(GameLib& app);
/// Shows the party again if it was hidden on entering the map. Called before each next message.
void clearMapInEveTyp(GameLib& app);

/// Covers the screen in black or white, or leaves it free, as was requested before the map was
/// loaded.
void begin_covered(GameLib& app);

}  // namespace seirinki
