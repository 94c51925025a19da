#pragma once

namespace seirinki {
struct GameLib;

/// Opens it, unless it is up or something must not be left now.
void ask_to_quit(GameLib& app);

/// Leaves whatever is being played, unasked and without keeping anything, for the game's start.
void drop_game(GameLib& app);

/// Asks on the title whether to leave the game, elsewhere whether to go back to the title. While it
/// is up nothing else is drawn.
void draw_end_dialog(GameLib& app);

}  // namespace seirinki
