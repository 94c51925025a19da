/*
 * Turns two path macros into strings that are built on the first call.
 */
#include "support/paths.h"

const std::string& assets_folder() {
    static const std::string folder = SEIRINKI_ASSETS;
    return folder;
}

const std::string& source_folder() {
    static const std::string folder = SEIRINKI_SOURCE;
    return folder;
}
