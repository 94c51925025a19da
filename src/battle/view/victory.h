#pragma once

namespace seirinki {
struct GameLib;

/// An enemy takes the blow that fells it. If that decides a fight of the story, time nearly stands
/// still.
void show_last_blow(GameLib& app, int enemy);
/// A member of the party cheers: all come together in the middle. Who lay on the ground is helped
/// up.
void cheer(GameLib& app, int who);
/// Whether the party cheers, or looks at what it has won.
bool is_victory(const GameLib& app);

}  // namespace seirinki
