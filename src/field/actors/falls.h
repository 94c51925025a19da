#pragma once

namespace seirinki {
struct GameLib;

// A party that steps into a hole or deep water falls. It lands at the place below (`fall` in a
// map). If there is none, it returns to where it entered the map and loses some HP.

/// Lets the player fall if it stands over a hole. Call once per frame. Returns true while the
/// player falls.
bool update_player_fall(GameLib& app);
/// Ends a character's fall: it stands on firm ground again, in its normal size.
void end_fall(GameLib& app, int num);

}  // namespace seirinki
