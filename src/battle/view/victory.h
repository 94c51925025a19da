#pragma once

namespace seirinki {
struct GameLib;

/// A member of the party cheers: all who stand come together in the middle.
void cheer(GameLib& app, int who);
/// Whether the party cheers, or looks at what it has won.
bool is_victory(const GameLib& app);

}  // namespace seirinki
