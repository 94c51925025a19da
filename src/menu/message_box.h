#pragma once

#include <string_view>

namespace seirinki {
struct GameLib;

/// Opens the engine's message box and pauses the game's current phase until the player confirms. To
/// add lines, a title or an icon, set `diaSubStr`, `dia_sub_str`, `diaTtlStr` or `msgIcon` first.
void dialog(GameLib& app, std::string_view text);

}  // namespace seirinki
