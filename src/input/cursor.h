#pragma once

#include <array>
#include <cstdint>

#include "input/gamepad.h"
#include "input/keys.h"

namespace seirinki {
struct GameLib;

// Menus are designed for touch. For gamepads and keyboards, the on-screen keys that have an item
// number are sorted into rows and columns in every frame, and a cursor moves between them.
// Confirming presses the key under the cursor as a tap would.

/// The value of `gpad_btn_on_cnt` while the player uses buttons instead of touch. After a touch,
/// the value is the number of frames for which the player still counts as using buttons.
inline constexpr int kButtonsInUse = 99999;
/// Records that the player uses buttons now.
inline void begin_button_use(PadLayer& pad) { pad.gpad_btn_on_cnt = kButtonsInUse; }

struct CursorDirection {
    int dx, dy;
    int key_tag;  ///< tag of the on-screen key that this direction also presses
};
/// The directions, in the order of `pad_direction`.
inline constexpr std::array<CursorDirection, pad_direction::count> kCursorDirections{
    {{0, -1, key_tag::press_on_up},
     {1, 0, key_tag::press_on_right},
     {0, 1, key_tag::press_on_down},
     {-1, 0, key_tag::press_on_left}}};

/// Sorts this frame's on-screen keys into rows and columns, and moves the cursor to the item
/// requested with `check_dem_key_csr_pos_set`, if any.
void check_dim_key_get(GameLib& app);

/// Updates the cursor for one frame: moves it, repeats held directions, handles the confirm button,
/// and adds the gamepad's keys to the key masks.
void dim_key_move_ctrl(GameLib& app);

/// Requests that the cursor move to item `num` after `wait` frames, or as soon as the screen has
/// keys if `wait` is -1.
void check_dem_key_csr_pos_set(GameLib& app, int num, int wait);

/// Returns the mask bit of the on-screen key with this tag, or 0 if there is none.
std::int64_t dim_key_tag_joy_get(const GameLib& app, int tag);

}  // namespace seirinki
