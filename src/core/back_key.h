#pragma once

#include "state/engine_input.h"

namespace seirinki {

/// One press of the back key does what is right just now: it answers the soft key that says so,
/// closes a menu or a window, skips a scene, or asks whether to leave the game.
void onKeyEventBack(GameLib& app, BackFrom from);

}  // namespace seirinki
