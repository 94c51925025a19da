/*
 * Formats version numbers and the build date as text; nothing here keeps state.
 */
#include "platform/version.h"

namespace seirinki {

std::string ver_str_get(int code) {
    return std::to_string(code / 100) + "." + std::to_string(code / 10 % 10) + "." +
           std::to_string(code % 10);
}

std::string build_date() { return SEIRINKI_BUILT; }

}  // namespace seirinki
