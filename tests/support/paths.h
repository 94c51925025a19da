#pragma once

#include <string>

// Only paths.cpp contains the project's path on this machine, so all other files compile to the
// same object code in every clone.

const std::string& baked_files();   ///< the folder that the game reads
const std::string& source_files();  ///< the top folder of the project
