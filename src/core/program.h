#pragma once

namespace seirinki {

/// Runs the game with the program's arguments; the result is the program's exit code.
int run_program(int argc, char** argv);

}  // namespace seirinki
