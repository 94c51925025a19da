#pragma once

namespace seirinki {
struct GameLib;

/// Lets the fighter in this place of the models show what belongs to its motions
/// (`content/effects/motions.txt`). Each effect goes with its motion.
void add_motion_effects(GameLib& app, int slot);

}  // namespace seirinki
