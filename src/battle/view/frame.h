#pragma once

namespace seirinki {
struct GameLib;

/// Draws a frame of the battle. Doesn't change the state of the battle, except for the timers of
/// light and flashes.
void btl_main_draw(GameLib& app);

}  // namespace seirinki
