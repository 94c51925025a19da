#pragma once

namespace seirinki {
struct GameLib;

/// The round buttons of the screens, in the lower corners and above everything else: back on the
/// right and, where a screen wants it, the way to the title on the left. Screens turn them on and
/// hear of a press through `XdGUI::Bridge::BackBtn`; the back key presses them too. Once a frame.
void SoftKeyDraw(GameLib& app);

}  // namespace seirinki
