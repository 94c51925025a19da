#pragma once

namespace seirinki {
struct GameLib;

/// Opens the dialog that asks whether to leave, unless it is already open or the game can't be left
/// now.
void open_quit_dialog(GameLib& app);

/// Ends the running game without asking or saving, and returns to the first phase.
void abort_game(GameLib& app);

/// Draws the dialog and handles its answers. It runs instead of the current phase while it is open.
/// On the title it asks whether to quit the program, elsewhere whether to return to the title.
void draw_end_dialog(GameLib& app);

}  // namespace seirinki
