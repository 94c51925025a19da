#pragma once

namespace seirinki {
struct GameLib;

/// One frame of the party on the map, while nothing else holds the field: from keys, pad and taps
/// to steps, talks and warps. Call it before the characters' own behaviour.
void gctrl_player_main(GameLib& app);

/// Writes the automatic slot where the party stands, unless the place forbids it as it does the
/// menu. What has been done there doesn't wait for the next rest: whoever runs on may lose a fight
/// first.
void save_here(GameLib& app);

/// While a scene runs: what it changes is kept as soon as the party is free, also for whoever takes
/// no step, or runs on at once.
void save_after_scene(GameLib& app);

/// Whether the party stands on an event that hasn't begun yet: their next step begins it.
bool next_scene_underfoot(GameLib& app);

}  // namespace seirinki
