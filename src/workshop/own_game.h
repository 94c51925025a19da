#pragma once

#include <filesystem>

#include "core/host.h"
#include "runtime/machine.h"
#include "workshop/play_names.h"
#include "workshop/program.h"

namespace seirinki {

/// The start point that a play file gives in its line "# with".
StartPoint start_of(const std::filesystem::path& play);

/// A game without a window that begins at `start`. A program may create several of them one after
/// another: each has empty storage.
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
