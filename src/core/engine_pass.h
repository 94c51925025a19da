#pragma once

namespace seirinki {
struct GameLib;

/// Runs one engine pass: devices, music, keys, and the current phase with its drawing. `seconds` is
/// the duration of a displayed frame.
void game_exec(GameLib& app, float seconds);

/// Whether something covers the map and takes all presses, such as a menu, a dialog or a battle.
bool is_map_covered(GameLib& app);

}  // namespace seirinki
