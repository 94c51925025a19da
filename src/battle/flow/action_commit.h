#pragma once

namespace seirinki {
struct GameLib;

/// Waits until the animations of an action have finished, then applies its after-effects once and
/// waits for those as well.
void run_after_effects(GameLib& app);
/// Applies the accumulated damage to the battlers, and finishes the action.
void commit_action(GameLib& app);

}  // namespace seirinki
