#pragma once

namespace seirinki {
struct GameLib;

/// Steps of `game_end_flg`.
enum QuitStep : int {
    kNotQuitting = 0,
    kQuitRequested = 1,
    kQuitOpening = 2,
    kQuitShown = 3,
    kQuitClosed = 4,
    kLeavingToTitle = 5,
};

/// Asks on the title whether to leave the game, elsewhere whether to go back to the title. While it
/// is up nothing else is drawn.
void draw_end_dialog(GameLib& app);

}  // namespace seirinki
