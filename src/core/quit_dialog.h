#pragma once

namespace seirinki {
struct GameLib;

/// Asks on the title whether to leave the game, elsewhere whether to go back to the title. While it
/// is up nothing else is drawn.
void draw_end_dialog(GameLib& app);

}  // namespace seirinki
