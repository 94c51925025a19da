#pragma once

#include <cstdint>

#include "state/input.h"

namespace seirinki {
struct GameLib;

/// Makes `joyCnt` out of this frame's keys: new presses, and repeats of what is held.
void key_proc(GameLib& app);

// Nobody calls these yet; each says what it is for.

/// Moves the cursor of the current list by `joyCnt`, with a sound when it moved; the result is its
/// new place. `selVec` says how the list lies: 0 downwards, 1 to the right, 2 in rows of `selXlen`,
/// 3 both ways.
int sel_ctrl(GameLib& app);
/// Where the cursor goes with these keys.
int next_selection(const Selection& list, std::int64_t keys);

}  // namespace seirinki
