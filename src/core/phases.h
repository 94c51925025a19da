#pragma once

#include "state/phase.h"

namespace seirinki {
struct GameLib;

// The game is always in exactly one main phase (`gamPha`). The handler of that phase runs in every
// frame, draws the whole frame, and sets the next phase when it has finished.

/// A handler returns the phase that has to run next in the same frame, or `kNoNextPhase` if there
/// is none.
inline constexpr int kNoNextPhase = -1;
/// Like `kNoNextPhase`, but also skips the work that `paint_sub` does after each phase, such as
/// drawing the soft keys.
inline constexpr int kEndFrame = -2;

/// Runs one frame of the current phase, with the work that precedes and follows every phase.
void paint_sub(GameLib& app);

}  // namespace seirinki
