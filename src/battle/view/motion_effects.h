#pragma once

namespace seirinki {
struct GameLib;

/// Makes the model in a place show the effects that belong to its motions
/// (`content/effects/motions.txt`). Each effect ends with its motion.
void add_motion_effects(GameLib& app, int slot);

}  // namespace seirinki
