#pragma once

namespace seirinki {
struct GameLib;

/// The engine's work for one pass: devices, music, keys, the current phase with its drawing, and
/// what comes after it. `seconds` is how long a displayed frame lasts.
void game_exec(GameLib& app, float seconds);

/// Whether something lies over the map, and takes all that is pressed.
bool map_is_covered(GameLib& app);

}  // namespace seirinki
