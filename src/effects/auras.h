#pragma once

#include "state/types.h"

namespace seirinki {
struct GameLib;

// A glow around characters on the map.

struct AuraChange {
    float opacity = 1;
    int frames = 0;   ///< how long the change to that opacity takes
    int colour = -1;  ///< row of `efe_color_tbl`, or -1 to keep the colour
};
/// Begins or changes the aura of a field character.
void change_aura(GameLib& app, int num, const AuraChange& change);
/// Tells where the character is drawn. In a frame without this call the aura is hidden and its
/// change pauses.
void place_aura(GameLib& app, int num, Vec2 at);
void remove_aura(GameLib& app, int num);
/// Removes all auras when the party leaves the map.
void remove_auras(GameLib& app);

}  // namespace seirinki
