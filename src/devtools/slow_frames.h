#pragma once

#include <iosfwd>

namespace rt {
class Machine;
}

namespace seirinki {
struct GameLib;

/// Writes a line to `out` for every frame that takes more than `limit_ms` ms of processor time,
/// with the screens that are open. On a busy machine, the measured time is corrected by an
/// estimate. The line contains "loading" if the previous frame showed the loading message.
void report_slow_frames(rt::Machine& machine, GameLib& app, double limit_ms, std::ostream& out);

}  // namespace seirinki
