#pragma once

#include <filesystem>

#include "core/host.h"
#include "runtime/machine.h"
#include "workshop/play_names.h"
#include "workshop/program.h"

namespace seirinki {

/// Returns the start point that a play file specifies in its "# with" line.
StartPoint start_of(const std::filesystem::path& play);

/// A game without a window that starts at `start`. A program can create several, one after another;
/// each starts with an empty storage folder.
class OwnGame {
  public:
    OwnGame(const ProgramOptions& options, const StartPoint& start, unsigned seed);

  private:
    std::filesystem::path storage_;

  public:
    rt::Machine machine;
    Host host;
    PlayNames names;
};

}  // namespace seirinki
