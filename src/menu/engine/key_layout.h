#pragma once

namespace seirinki {
struct GameLib;

// The cursor with which the player selects the buttons of a screen by key or gamepad. A layout in
// `GDAT::hard_key_tbl` defines how the buttons are arranged. `hard_key_now` is the button under the
// cursor.

void hard_key_init(GameLib& app, int layout, int column, int row);
/// Moves the cursor in the directions that are pressed in this frame. Returns whether it has moved.
bool hard_key_ctrl(GameLib& app);
/// Puts the cursor on a button.
void hard_key_move(GameLib& app, int button);

/// Returns -1 if the player presses `previous` in this frame, 1 for `next`, and 0 for neither. Both
/// are key masks such as `kUp`.
int pressed_step(const GameLib& app, int previous, int next);

}  // namespace seirinki
