#pragma once

namespace seirinki {
struct GameLib;

/// Called when a blow fells an enemy. If that decides a story fight, shows the blow with time
/// nearly standing still.
void show_last_blow(GameLib& app, int enemy);
/// Has a party member cheer and move to the middle, where all come together. A fallen member is
/// helped up.
void cheer(GameLib& app, int who);
/// Whether the battle is won: the party cheers, or the result is shown.
bool is_victory(const GameLib& app);

}  // namespace seirinki
