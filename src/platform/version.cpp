#include "platform/version.h"

namespace seirinki {

std::string ver_str_get(int code) {
    return std::to_string(code / 100) + "." + std::to_string(code / 10 % 10) + "." +
           std::to_string(code % 10);
}

}  // namespace seirinki
