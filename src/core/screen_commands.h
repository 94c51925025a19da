#pragma once

namespace seirinki {
struct GameLib;

/// Executes the request of a screen (`gui_command`), one step per frame: a warp, or the return from
/// the menu to the title or the staff roll.
void GuiCommandProc(GameLib& app);

}  // namespace seirinki
