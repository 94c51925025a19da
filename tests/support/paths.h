#pragma once

#include <string>

// Only paths.cpp knows where the project lies on this machine: all other files compile to the same
// in every copy of the project.

const std::string& baked_files();   ///< the folder of baked files that the game reads
const std::string& source_files();  ///< the top folder of the project
