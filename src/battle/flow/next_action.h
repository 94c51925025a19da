#pragma once

namespace seirinki {
struct GameLib;

/// Ends an action and everything that follows from it. Then the same battler acts once more, or the
/// next battler's turn begins.
void start_next_action(GameLib& app);

}  // namespace seirinki
