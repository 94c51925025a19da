#pragma once

namespace seirinki {
struct GameLib;

/// News before the player may act: quests whose goal was reached, things just obtained, and items
/// that have worn off. True when an event tells of something.
bool PopUpMessageSet(GameLib& app);

}  // namespace seirinki
