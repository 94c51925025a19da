#pragma once

#include <filesystem>

#include "core/host.h"
#include "devtools/command_line.h"
#include "devtools/game_values.h"
#include "runtime/machine.h"

namespace seirinki {

/// Like `read_start_point`, but throws std::runtime_error if the play file has no starting point.
StartPoint require_start_point(const std::filesystem::path& play);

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
