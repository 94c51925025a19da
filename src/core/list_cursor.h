#pragma once

#include <cstdint>

#include "state/input.h"

namespace seirinki {
struct GameLib;

/// Updates `joyCnt` from this frame's keys: new presses, and repeats of held keys.
void key_proc(GameLib& app);

/// The kinds of lists (`selVec`). The kind determines the keys that move the cursor.
enum ListKind : int {
    kVerticalList,    ///< up and down
    kHorizontalList,  ///< left and right
    kGrid,            ///< all directions, in rows of `selXlen` items
    kDiagonalList,    ///< up and right for the previous item, down and left for the next one
};

// Not called yet.

/// Moves the cursor of the current list according to `joyCnt`, with a sound if it has moved, and
/// returns its new position.
int sel_ctrl(GameLib& app);
/// Returns the position of the cursor after these keys.
int next_selection(const Selection& list, std::int64_t keys);

}  // namespace seirinki
