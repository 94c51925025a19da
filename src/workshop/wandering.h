#pragma once

#include "workshop/program.h"

namespace seirinki {

/// Runs the play file `options.play` with a `Wanderer`, `options.wander` times with different
/// random numbers, and reports the faults found. Each run that got stuck is saved in
/// `options.pictures` as a play file. Returns the program's exit code: 0 if no run got stuck.
int wander(const ProgramOptions& options);

}  // namespace seirinki
