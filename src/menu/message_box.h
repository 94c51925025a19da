#pragma once

#include <string_view>

namespace seirinki {
struct GameLib;

/// Opens the engine's message box. The phase stands still until the player has confirmed. More
/// lines, a title and an icon stand in the dialog's fields; set them before.
void dialog(GameLib& app, std::string_view text);

}  // namespace seirinki
