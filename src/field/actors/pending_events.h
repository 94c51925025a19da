#pragma once

namespace seirinki {
struct GameLib;

/// Starts an event with news before the player can act, if a scene has scheduled one or the effect
/// of an item has ended. Also shows notices for sub-quests whose goal was reached, and renews the
/// daily quests. Returns true if an event was started.
bool PopUpMessageSet(GameLib& app);

}  // namespace seirinki
