#pragma once

#include "runtime/routine.h"

namespace seirinki {
struct GameLib;

/// Loads the map that `place::map` and `place::map_part` name, over three frames: the first one
/// passes, the second one loads tiles, layers and people, and the third one sets up the views.
/// `host_load_pha` is 0 when it is done.
rt::Routine map_res_read_task(GameLib& app);

}  // namespace seirinki
