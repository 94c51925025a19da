#pragma once

#include "state/types.h"

namespace seirinki {
struct GameLib;

// Light around somebody on the map.

struct AuraChange {
    float opacity = 1;
    int frames = 0;   ///< until it has that opacity
    int colour = -1;  ///< row of `efe_color_tbl`, -1: as it is
};
/// Begins or changes the aura of a field character.
void change_aura(GameLib& app, int num, const AuraChange& change);
/// Tells where they are drawn; in a frame without that the aura is hidden and waits.
void place_aura(GameLib& app, int num, Vec2 at);
void remove_aura(GameLib& app, int num);
/// All go with the map.
void remove_auras(GameLib& app);

}  // namespace seirinki
