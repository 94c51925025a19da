#pragma once

namespace seirinki {
struct GameLib;

/// Starts an event that tells news before the player can act: quests whose goal was reached, things
/// just obtained, and items that have worn off. True if there was any.
bool PopUpMessageSet(GameLib& app);

}  // namespace seirinki
