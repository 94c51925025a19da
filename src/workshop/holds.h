#pragma once

#include <iosfwd>

namespace rt {
class Machine;
}

namespace seirinki {
struct GameLib;

/// Tells every frame that holds the game for more than `limit` ms of processor time, as far as can
/// be told on a busy machine, and which screens stand then. "loading" means that the picture before
/// it told so.
void tell_holds(rt::Machine& machine, GameLib& app, double limit, std::ostream& out);

}  // namespace seirinki
