#pragma once

namespace seirinki {
struct GameLib;

// A party that steps into a hole or deep water falls: to the place below it (`fall` in a map), or
// else back to where it entered the map, which costs some HP.

/// Lets the player fall if it stands over a hole. Runs one frame; true while the player falls.
bool player_falls(GameLib& app);
/// Ends a character's fall: it stands on firm ground again.
void end_fall(GameLib& app, int num);

}  // namespace seirinki
