#pragma once

#include <string>
#include <string_view>

namespace seirinki::XdGUI {

/// Returns the last line of a question whose first answer costs the player something.
inline std::string warning_line(std::string_view text) {
    return "\n<color=#ff8080>（" + std::string(text) + "）</color>";
}

}  // namespace seirinki::XdGUI
