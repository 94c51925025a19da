#pragma once

#include "state/types.h"

namespace rt {
class Object;
}

namespace seirinki {
struct GameLib;

// What a battle is fought in front of: a model in place 56, by its number.

/// The background for where the party stands, or the one that the story wants.
int BtlMapIdxGet(const GameLib& app);
/// That of a map (its number - 1) for the part where the party is.
int GetBtlDungeonMapIdx(const GameLib& app, int map);
/// The background whose light shines here: its own, unless a part of the map has another.
int light_of_stage(const GameLib& app);

/// What night, dusk, rain or the shade of a cave leave of the background's light where one fights.
Colour light_of_place(const rt::Object& background);

/// White ground, on which light and ice are hard to see.
bool lies_in_snow(const GameLib& app);

/// Loads a background. `variant` is one of its two sets of decorations, -1 for any.
void Btl3DMapLoad(GameLib& app, int number, int variant);
/// For a new battle: keeps the background that is there already, with other decorations, or takes
/// another.
void choose_background(GameLib& app);

}  // namespace seirinki
