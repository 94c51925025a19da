#pragma once

#include <string>

// Only paths.cpp contains the project's path on this machine, so all other files compile to the
// same object code in every clone.

const std::string& assets_folder();  ///< the folder that the game reads
const std::string& source_folder();  ///< the top folder of the project
