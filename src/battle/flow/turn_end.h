#pragma once

namespace seirinki {
struct GameLib;

/// After everything of an action is over: whoever acted may act once more, or somebody else's turn
/// begins.
void hand_over_turn(GameLib& app);

}  // namespace seirinki
