#pragma once

namespace seirinki {
struct GameLib;

/// While a target is chosen: a plan of the side that is aimed at, with the cursor and everything
/// that the action would reach. Its cells can be touched.
void draw_target_panel(GameLib& app);

}  // namespace seirinki
