#pragma once

#include "workshop/program.h"

namespace seirinki {

/// Plays `options.play` as `Wanderer` does, `options.wander` times, each by other lots, and tells
/// what nobody should meet. Each time that nothing led on is left in `options.pictures` as a play
/// of its own. The result is the program's: 0 when there was none.
int wander(const ProgramOptions& options);

}  // namespace seirinki
