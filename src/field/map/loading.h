#pragma once

#include "runtime/routine.h"

namespace seirinki {
struct GameLib;

/// Loads the map that `saved::map` and `saved::map_part` name, over three frames: the first one
/// does nothing, the second one loads tiles, layers and characters, and the third one sets up the
/// views. `host_load_pha` is 0 when loading is finished.
rt::Routine map_res_read_task(GameLib& app);

}  // namespace seirinki
