#pragma once

namespace seirinki {
struct GameLib;

/// Opens the dialog that asks whether to leave, unless it is already open or the game can't be left
/// now.
void ask_to_quit(GameLib& app);

/// Drops the running game without asking or saving, and goes back to the first phase.
void drop_game(GameLib& app);

/// Draws the dialog, which takes the place of the current phase while it is open. On the title it
/// asks whether to leave the game, elsewhere whether to go back to the title.
void draw_end_dialog(GameLib& app);

}  // namespace seirinki
