#pragma once

#include <string>
#include <string_view>

namespace seirinki::XdGUI {

/// Returns the last line of a question whose first answer costs the player something.
inline std::string warning(std::string_view what) {
    return "\n<color=#ff8080>（" + std::string(what) + "）</color>";
}

}  // namespace seirinki::XdGUI
