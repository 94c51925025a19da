#pragma once

namespace seirinki {
struct GameLib;

/// Starts an event that shows news before the player can act: quests whose goal was reached, items
/// that were just obtained, and items that have worn off. Returns true if there was any news.
bool PopUpMessageSet(GameLib& app);

}  // namespace seirinki
