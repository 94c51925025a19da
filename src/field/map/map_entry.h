#pragma once

#include "common/number_types.h"

namespace seirinki {
struct GameLib;

// Controls how a map appears when the party enters it. The screen stays covered until the map's
// script has run its first step, so that the player doesn't see a scene placing its characters.
// Scripts can also hide the map's name or the party.

/// Prepares entering a map: applies the appearance that a script has requested or, without a
/// request, keeps the screen covered until the map's script has started.
void checkMapInEveTyp(GameLib& app, MapId map);
/// Uncovers the screen once the map's script has started, unless a scene has covered the screen
/// itself.
void SetDisableAutoEveFadeOutStart(GameLib& app);
/// Shows the party again if it was hidden when entering the map. Called before the next message is
/// shown.
void clearMapInEveTyp(GameLib& app);

/// Covers the screen in black or white, or leaves it uncovered, depending on the request made
/// before the map was loaded.
void apply_map_entry_fill(GameLib& app);

}  // namespace seirinki
