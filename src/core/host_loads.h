#pragma once

namespace seirinki {
struct GameLib;

/// Starts the long load that the engine has requested in `host_load_req`, if any. The load
/// continues while frames are drawn, and reports its own progress.
void host_load_start(GameLib& app);

}  // namespace seirinki
