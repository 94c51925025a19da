#pragma once

#include "bake/baker.h"

namespace bake {

/// A small picture of a compiled map, one dot for each quarter of a cell, in the average colours of
/// its tiles. `stem` is the path of the map's files without their endings.
Job mini_map_job(const Folders& folders, const std::string& name, const std::string& stem,
                 const std::string& ground_sheet, const std::string& things_sheet);

}  // namespace bake
