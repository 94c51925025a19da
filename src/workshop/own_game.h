#pragma once

#include <filesystem>

#include "core/host.h"
#include "runtime/machine.h"
#include "workshop/play_names.h"
#include "workshop/program.h"

namespace seirinki {

/// Where a play file begins, as its line "# with" says.
StartPoint start_of(const std::filesystem::path& play);

/// A game without a window that begins there. Several may follow one another in a program: each has
/// empty storage.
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
