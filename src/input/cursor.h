#pragma once

#include <cstdint>

namespace seirinki {
struct GameLib;

// Menus are built for fingers. For a pad or a keyboard, the keys on the screen that carry an item
// number are read as rows and columns in every frame, and a cursor walks over them; confirming
// presses the key under the cursor as a finger would.

/// As `gpad_btn_on_cnt`: the player uses buttons.
inline constexpr int kButtonsInUse = 99999;

/// Reads the rows and columns of this frame and puts a cursor that was asked for in its place.
void check_dim_key_get(GameLib& app);

/// The frame's cursor step: moves, repeats, confirms, and adds the pad's keys to the masks.
void dim_key_move_ctrl(GameLib& app);

/// Asks for the cursor on item `num` in `wait` frames, or with -1 as soon as keys are there.
void check_dem_key_csr_pos_set(GameLib& app, int num, int wait);

/// Which keys on the screen a direction of the pad presses at the edge of a menu.
std::int64_t dim_key_tag_joy_get(const GameLib& app, int tag);

}  // namespace seirinki
