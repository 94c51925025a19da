#pragma once

namespace seirinki {
struct GameLib;

/// Draws a frame of the battle. It only reads what the battle has worked out; light and flashes
/// have clocks of their own.
void btl_main_draw(GameLib& app);

}  // namespace seirinki
