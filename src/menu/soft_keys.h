#pragma once

namespace seirinki {
struct GameLib;

/// Draws the round buttons of the screens, in the lower corners and above everything else: the one
/// that goes back on the right and, where a screen wants it, the one that leads to the title on the
/// left. Screens turn the buttons on and learn of a press through `XdGUI::Bridge::BackBtn`; the
/// back key presses the right one, too. Called once a frame.
void SoftKeyDraw(GameLib& app);

}  // namespace seirinki
