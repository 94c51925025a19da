#pragma once

#include "runtime/routine.h"

namespace seirinki {
struct GameLib;

/// Loads the map that the saved place numbers name, over three frames: tiles, layers and people,
/// then heights, warps and views. `host_load_pha` is 0 when it is done.
rt::Routine map_res_read_task(GameLib& app);

}  // namespace seirinki
