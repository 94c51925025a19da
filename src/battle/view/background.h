#pragma once

#include "state/types.h"

namespace rt {
class Object;
}

namespace seirinki {
struct GameLib;

// The background of a battle. It is a model in place 56, and is known by its number.

/// The number of the background for the place where the party is, or of the one that the story has
/// chosen.
int BtlMapIdxGet(const GameLib& app);
/// The background of a map, for the part of it where the party is. `map` is the map's number - 1.
int GetBtlDungeonMapIdx(const GameLib& app, int map);
/// The number of the background whose light is used: the current one, unless this part of the map
/// uses another's.
int light_of_stage(const GameLib& app);

/// How much of a background's light is left at night, at dusk, in rain or in the shade of a cave: a
/// factor for each colour.
Colour light_of_place(const rt::Object& background);

/// Whether the ground is covered with snow, on which effects of light and ice are hard to see.
bool lies_in_snow(const GameLib& app);

/// Loads a background. `variant` is one of its two sets of decorations, -1 for a random one.
void Btl3DMapLoad(GameLib& app, int number, int variant);
/// Prepares the background of a new battle: keeps the one that is loaded if it fits, with new
/// decorations, or else loads another.
void choose_background(GameLib& app);

}  // namespace seirinki
