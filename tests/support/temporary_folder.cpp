/*
 * Makes a uniquely named folder and deletes it with everything in it.
 */
#include "support/temporary_folder.h"

#include <stdlib.h>

#include <stdexcept>
#include <string>

TemporaryFolder::TemporaryFolder() {
    std::string name = (std::filesystem::temp_directory_path() / "seirinki-XXXXXX").string();
    if (!mkdtemp(name.data())) throw std::runtime_error("cannot make a temporary folder");
    path_ = name;
}

TemporaryFolder::~TemporaryFolder() {
    // With an error code, remove_all reports failures without throwing from the destructor.
    std::error_code ignored;
    std::filesystem::remove_all(path_, ignored);
}
