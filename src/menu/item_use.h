#pragma once

namespace seirinki {
struct GameLib;

/// Continues the use of an item or a skill. Call when the player has read its result. The player
/// chooses the next target if the party has more of the item, or if the character who uses the
/// skill hasn't been defeated. Otherwise the use of an item ends.
void continue_item_use(GameLib& app);

}  // namespace seirinki
