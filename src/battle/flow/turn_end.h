#pragma once

namespace seirinki {
struct GameLib;

/// Ends an action with all that follows from it: the same battler may act once more, or the turn of
/// the next one begins.
void hand_over_turn(GameLib& app);

}  // namespace seirinki
