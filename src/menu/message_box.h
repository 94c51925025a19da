#pragma once

#include <string_view>

namespace seirinki {
struct GameLib;

/// Opens the engine's message box. The game's phase waits until the player has confirmed. For more
/// lines, a title or an icon, set `diaSubStr`, `dia_sub_str`, `diaTtlStr` or `msgIcon` before.
void dialog(GameLib& app, std::string_view text);

}  // namespace seirinki
