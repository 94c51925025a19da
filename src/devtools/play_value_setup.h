#pragma once

namespace rt {
class Machine;
}

namespace seirinki {
struct GameLib;
class GameValues;

/// Adds the values that a play file can wait for and print, such as the game's current phase
/// (title, field, battle …) and the saved values.
void add_play_values(GameValues& values, const rt::Machine& machine, GameLib& app);

}  // namespace seirinki
