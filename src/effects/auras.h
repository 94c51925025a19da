#pragma once

#include "state/types.h"

namespace seirinki {
struct GameLib;

// Auras: a glow around characters on the map.

struct AuraChange {
    float opacity = 1;
    int frames = 0;   ///< duration of the change to that opacity
    int colour = -1;  ///< row of `efe_color_tbl`, or -1 to keep the colour
};
/// Adds an aura to a field character, or changes an existing one.
void change_aura(GameLib& app, int num, const AuraChange& change);
/// Sets the position of a character's aura. Call in every frame in which the character is drawn. In
/// other frames, the aura is hidden and its change is paused.
void move_aura(GameLib& app, int num, Vec2 at);
void remove_aura(GameLib& app, int num);
/// Removes all auras. Call when the party leaves the map.
void remove_auras(GameLib& app);

}  // namespace seirinki
