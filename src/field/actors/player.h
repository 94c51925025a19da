#pragma once

namespace seirinki {
struct GameLib;

/// One frame of the party on the map, while nothing else holds the field: from keys, pad and taps
/// to steps, talks and warps. Call it before the characters' own behaviour.
void gctrl_player_main(GameLib& app);

/// Whether the party stands on an event that hasn't begun yet: their next step begins it.
bool next_scene_underfoot(GameLib& app);

}  // namespace seirinki
