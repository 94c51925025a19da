#pragma once

namespace seirinki {
struct GameLib;

/// Starts the long load that the engine asked for in `host_load_req`, if any. It goes on while
/// frames are drawn, and reports its own progress.
void host_load_start(GameLib& app);

}  // namespace seirinki
