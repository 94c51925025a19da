#pragma once

namespace seirinki {
struct GameLib;

// The cursor that keys and gamepads move over the buttons of a screen. A layout in
// `GDAT::hard_key_tbl` says how the buttons are arranged. `hard_key_now` is the button under the
// cursor.

void hard_key_init(GameLib& app, int layout, int column, int row);
/// Moves the cursor by the directions that are pressed in this frame; true when it has moved.
bool hard_key_ctrl(GameLib& app);
/// Puts the cursor on a button.
void hard_key_move(GameLib& app, int button);

}  // namespace seirinki
