#pragma once

#include <string>
#include <string_view>

namespace seirinki::XdGUI {

/// The last line of a question whose first answer takes something from the player.
inline std::string warning(std::string_view what) {
    return "\n<color=#ff8080>（" + std::string(what) + "）</color>";
}

}  // namespace seirinki::XdGUI
