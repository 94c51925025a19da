#pragma once

#include "state/phase.h"

namespace seirinki {
struct GameLib;

// The game is always in one main phase (`gamPha`). Its handler runs in every frame, draws the whole
// picture and writes the number of the next phase when it is done.

/// A handler returns the phase that is to run next in the same frame, or this for none.
inline constexpr int kWait = -1;
/// Like `kWait`, but the frame also ends without what comes after every phase.
inline constexpr int kEndFrame = -2;

/// Runs the frame of the current phase, with what comes before and after every phase.
void paint_sub(GameLib& app);

}  // namespace seirinki
