#pragma once

#include <cstdint>

#include "state/input.h"

namespace seirinki {
struct GameLib;

/// Updates `joyCnt` from this frame's keys: new presses, and repeats of held keys.
void key_proc(GameLib& app);

// Not called yet.

/// Moves the cursor of the current list according to `joyCnt`, with a sound if it has moved, and
/// returns its new position. `selVec` is the layout of the list: 0 = vertical, 1 = horizontal, 2 =
/// rows of `selXlen` items, 3 = both directions.
int sel_ctrl(GameLib& app);
/// Returns the position of the cursor after these keys.
int next_selection(const Selection& list, std::int64_t keys);

}  // namespace seirinki
