#pragma once

namespace seirinki {
struct GameLib;

/// Performs the last blows of battlers that have just died and were prepared for it: a party member
/// counterattacks, an enemy explodes and hurts the whole party. Returns whether there were any.
bool trigger_death_effects(GameLib& app);

}  // namespace seirinki
