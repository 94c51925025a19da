#pragma once

namespace seirinki {
struct GameLib;

/// Draws the round buttons in the lower corners, above everything else: the back button
/// (`KEY_DIR_SOFT1`) on the right and, if the screen uses it, the button to the title
/// (`KEY_DIR_SOFT2`) on the left. Screens show the buttons and check for presses through
/// `XdGUI::Bridge::BackBtn`. The back key also presses the right button. Call once per frame.
void SoftKeyDraw(GameLib& app);

}  // namespace seirinki
