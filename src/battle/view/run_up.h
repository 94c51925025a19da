#pragma once

namespace seirinki {
struct GameLib;

/// Lets an attacker run up to its target, strike after `hit` frames, and return to its exact place.
void run_up(GameLib& app, int attacker, int target, int hit);

}  // namespace seirinki
