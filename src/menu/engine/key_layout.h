#pragma once

namespace seirinki {
struct GameLib;

// A cursor for keys and pads that walks over the buttons of a screen, as a layout of
// `GDAT::hard_key_tbl` arranges them. `hard_key_now` is the button that it stands on.

void hard_key_init(GameLib& app, int layout, int column, int row);
/// Moves it by the directions of this frame; whether it stands elsewhere now.
bool hard_key_ctrl(GameLib& app);
/// Puts it on a button.
void hard_key_move(GameLib& app, int button);

}  // namespace seirinki
