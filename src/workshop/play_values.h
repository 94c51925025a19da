#pragma once

namespace rt {
class Machine;
}

namespace seirinki {
struct GameLib;
class PlayNames;

/// What a play file can wait for and print: the phase, the saved values and the like.
void name_play_values(PlayNames& names, const rt::Machine& machine, GameLib& app);

}  // namespace seirinki
