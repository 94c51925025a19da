#pragma once

namespace seirinki {
struct GameLib;

/// Draws a frame of the battle. This only reads the state of the battle. Light and flashes have
/// timers of their own.
void btl_main_draw(GameLib& app);

}  // namespace seirinki
