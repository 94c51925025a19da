#pragma once

#include "state/types.h"

namespace rt {
class Object;
}

namespace seirinki {
struct GameLib;

// The background of a battle is a 3D model in the slot `model_slot::background`. Each background
// has a number.

/// Returns the number of the background for the party's location, or of the one that the story has
/// chosen.
int BtlMapIdxGet(const GameLib& app);
/// Returns the background of a map, for the part of it where the party is. `map` is the map's
/// number - 1.
int GetBtlDungeonMapIdx(const GameLib& app, int map);
/// Returns the number of the background whose lighting is used: the current one, unless this part
/// of the map uses the lighting of another.
int lighting_background(const GameLib& app);

/// Returns how much of a background's light remains at night, at dusk, in rain or in the shade of a
/// cave, as a factor for each colour component.
Colour background_light(const rt::Object& background);

/// Whether the ground is covered with snow, on which light and ice effects are hard to see.
bool is_snowy_background(const GameLib& app);

inline constexpr int kRandomVariant = -1;
/// Loads a background. `variant` selects one of its two sets of decorations (0 or 1), or is
/// `kRandomVariant`.
void Btl3DMapLoad(GameLib& app, int background_id, int variant);
/// Prepares the background of a new battle. If the loaded background fits, keeps it but changes its
/// decorations. Otherwise, loads another one.
void prepare_background(GameLib& app);

}  // namespace seirinki
