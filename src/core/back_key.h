#pragma once

#include "state/engine_input.h"

namespace seirinki {

/// Handles a press of the back key. Depending on what is on the screen, it presses the soft key
/// that means "back", closes a menu or a window, skips a scene, or asks whether to leave the game.
void onKeyEventBack(GameLib& app, BackSource from);

}  // namespace seirinki
