#pragma once

#include "workshop/program.h"

namespace seirinki {

/// Plays `options.play` as `Wanderer` does, `options.wander` times with different random numbers,
/// and reports what nobody should meet. Each run in which nothing led on is saved in
/// `options.pictures` as a play of its own. Returns the program's exit code: 0 if no run came to a
/// dead end.
int wander(const ProgramOptions& options);

}  // namespace seirinki
