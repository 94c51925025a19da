#pragma once

namespace seirinki {
struct GameLib;

/// The player has read what an item or a skill did: chooses the next one for it while there are
/// more of it, or the user still has the strength, and else leaves it.
void go_on_using(GameLib& app);

}  // namespace seirinki
