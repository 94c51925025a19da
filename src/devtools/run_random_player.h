#pragma once

#include "devtools/command_line.h"

namespace seirinki {

/// Runs the play file `options.play_file` with a `RandomPlayer`, `options.random_play_count` times
/// with different random numbers, and reports the faults found. Each run that got stuck is saved in
/// `options.screenshot_folder` as a play file. Returns the program's exit code: 1 if a run ended in
/// a dead end (`RandomPlayer::Result::is_dead_end`) or if the play fails even without detours,
/// otherwise 0.
int run_random_plays(const ProgramOptions& options);

}  // namespace seirinki
