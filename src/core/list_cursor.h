#pragma once

#include <cstdint>

#include "state/input.h"

namespace seirinki {
struct GameLib;

/// Updates `joyCnt` from this frame's keys: new presses, and repeats of held keys.
void key_proc(GameLib& app);

// Not called yet.

/// Moves the cursor of the current list according to `joyCnt`, with a sound if it has moved, and
/// returns its new position. `selVec` determines the keys: 0 = up and down, 1 = left and right,
/// 2 = all directions in rows of `selXlen` items, 3 = up and right for the previous item, down and
/// left for the next one.
int sel_ctrl(GameLib& app);
/// Returns the position of the cursor after these keys.
int next_selection(const Selection& list, std::int64_t keys);

}  // namespace seirinki
