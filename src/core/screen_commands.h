#pragma once

namespace seirinki {
struct GameLib;

/// Carries out what a screen has asked of the engine (`gui_command`), a step a frame: the pad
/// settings over the screens, a warp, the way back to the title.
void GuiCommandProc(GameLib& app);

}  // namespace seirinki
