#pragma once

#include <string>

// Places on this machine are known to one file alone: all others compile alike in every copy of the
// house.

const std::string& baked_files();   ///< the folder that the game reads
const std::string& source_files();  ///< the top folder
