#pragma once

#include <cstdint>

namespace seirinki {
struct GameLib;

// Menus are built for fingers. For a pad or a keyboard, the keys on the screen that carry an item
// number are read as rows and columns in every frame, and a cursor walks over them; confirming
// presses the key under the cursor as a finger would.

/// The value of `gpad_btn_on_cnt` while the player uses buttons instead of fingers.
inline constexpr int kButtonsInUse = 99999;

/// Sorts the keys on the screen into the rows and columns of this frame, and puts the cursor on the
/// item that was asked for with `check_dem_key_csr_pos_set`, if any.
void check_dim_key_get(GameLib& app);

/// Runs the cursor for one frame: moves it, repeats held directions, confirms, and adds the pad's
/// keys to the masks.
void dim_key_move_ctrl(GameLib& app);

/// Has the cursor put on item `num` after `wait` frames; with a `wait` of -1, as soon as the screen
/// has keys.
void check_dem_key_csr_pos_set(GameLib& app, int num, int wait);

/// The bit of the key on the screen that has this tag; 0 if there is none. Tags 7 to 10 mark the
/// keys that a direction of the pad presses at the edge of a menu.
std::int64_t dim_key_tag_joy_get(const GameLib& app, int tag);

}  // namespace seirinki
