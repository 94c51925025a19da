#pragma once

namespace seirinki {
struct GameLib;

/// Called when the player has read what an item or a skill did. While the party has more of the
/// item, or while the skill's user stands, the player chooses the next target. When the item is
/// used up, its use ends.
void go_on_using(GameLib& app);

}  // namespace seirinki
