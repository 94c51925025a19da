#include "support/paths.h"

const std::string& baked_files() {
    static const std::string folder = SEIRINKI_ASSETS;
    return folder;
}

const std::string& source_files() {
    static const std::string folder = SEIRINKI_SOURCE;
    return folder;
}
