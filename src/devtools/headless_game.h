#pragma once

#include <filesystem>

#include "core/host.h"
#include "devtools/command_line.h"
#include "devtools/game_values.h"
#include "runtime/machine.h"

namespace seirinki {

/// Returns the start point of a play file, a script that plays the game automatically. The file
/// contains it in a line such as "# with --quest 13".
StartPoint read_start_point(const std::filesystem::path& play);

/// A game without a window that starts at `start`. A program can create several, one after another;
/// each starts with an empty storage folder.
class HeadlessGame {
  public:
    HeadlessGame(const ProgramOptions& options, const StartPoint& start, unsigned seed);

  private:
    std::filesystem::path storage_;

  public:
    rt::Machine machine;
    Host host;
    GameValues values;
};

}  // namespace seirinki
