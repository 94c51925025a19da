#pragma once

#include <iosfwd>

namespace rt {
class Machine;
}

namespace seirinki {
struct GameLib;

/// Reports every frame that blocks the game for more than `limit` ms of processor time, and the
/// screens that are open then. On a busy machine the time is corrected by an estimate. "loading"
/// means that the picture before that frame said that the game is loading.
void tell_holds(rt::Machine& machine, GameLib& app, double limit, std::ostream& out);

}  // namespace seirinki
