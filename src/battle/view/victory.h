#pragma once

namespace seirinki {
struct GameLib;

/// A member of the party cheers: all come together in the middle. Who lay on the ground is helped
/// up.
void cheer(GameLib& app, int who);
/// Whether the party cheers, or looks at what it has won.
bool is_victory(const GameLib& app);

}  // namespace seirinki
