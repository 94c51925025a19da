#pragma once

namespace seirinki {
struct GameLib;

/// The engine's work for one pass: devices, music, keys, the current phase with its drawing, and
/// what comes after it. `seconds` is how long a displayed frame lasts.
void game_exec(GameLib& app, float seconds);

/// Whether something covers the map and takes all presses, such as a menu, a dialog or a battle.
bool map_is_covered(GameLib& app);

}  // namespace seirinki
