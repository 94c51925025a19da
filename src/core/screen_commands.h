#pragma once

namespace seirinki {
struct GameLib;

/// Carries out what a screen has asked of the engine (`gui_command`), one step a frame: a warp, or
/// the way from the menu to the title or the staff roll.
void GuiCommandProc(GameLib& app);

}  // namespace seirinki
