#pragma once

namespace seirinki {
struct GameLib;

// Buttons for fingers that lie over the game. Draw them last in a frame.

/// The way back out of a menu or a screen, where there is one.
void SoftKeyDraw(GameLib& app);

/// The same with the buttons of the field.
void cock_waku_draw(GameLib& app);

}  // namespace seirinki
