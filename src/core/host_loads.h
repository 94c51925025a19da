#pragma once

namespace seirinki {
struct GameLib;

/// Starts the long load that the engine asked for in `host_load_req`, if any. It goes on beside the
/// frames and tells by itself how far it is.
void host_load_start(GameLib& app);

}  // namespace seirinki
