#pragma once

namespace seirinki {
struct GameLib;

// Who steps into a hole or deep water falls: to the place below it (`fall` in a map), or back to
// where the party came in, which costs some HP.

/// One frame of the player; true while it falls.
bool player_falls(GameLib& app);
/// Somebody stands on firm ground again.
void end_fall(GameLib& app, int num);

}  // namespace seirinki
