#pragma once

#include <cstdint>

namespace seirinki {
struct GameLib;

// A gamepad, or the keyboard keys that replace it, has twelve logical buttons: the four directions
// in `pad_direction` and the buttons A to H (4 to 11). The system record stores the functions of
// the logical buttons, such as confirming and going back.
namespace pad_direction {
enum : int { up, right, down, left, count };
}

/// Converts this frame's hardware buttons into presses and releases of logical buttons. If
/// `can_walk` is set, the stick can give diagonal directions.
void gpad_key_event_chk(GameLib& app, bool can_walk);

/// The keys that the held logical buttons press.
struct HeldKeys {
    std::int64_t bits = 0;
    bool presses_back = false;  ///< whether the back key is pressed
};
HeldKeys gpad_joy_data_get(const GameLib& app);
HeldKeys gpad_joy_data_get(const GameLib& app, int button);

/// `gpad_btn_data_init_chk` returns whether the system record lacks a complete button assignment;
/// `gpad_btn_data_init` stores the default one.
bool gpad_btn_data_init_chk(const GameLib& app);
void gpad_btn_data_init(GameLib& app);

/// Whether the game reads the gamepad. The player can switch it off, for example if its stick
/// drifts or if it is meant for another program. The next start switches it on again.
bool is_pad_enabled(const GameLib& app);
void set_pad_enabled(GameLib& app, bool enabled);

/// Whether the player has swapped the gamepad's lower and right buttons, so that the right one
/// confirms.
bool are_pad_buttons_swapped(const GameLib& app);
/// Whether the confirm button is physically on the right of this gamepad, for texts that describe
/// its position. Differs from `are_pad_buttons_swapped` on gamepads whose A button is on the right.
bool is_confirm_on_right(const GameLib& app);
/// Swaps the lower and the right button. Does nothing and returns false while one of them is held,
/// because the swap would then count as a press of the other one.
bool swap_pad_buttons(GameLib& app);

/// Stores in the system record whether the player uses buttons or touch.
void xplay_ctrl(GameLib& app);

// Not called yet: the function below.

/// Makes a gamepad button press keys in this frame: the `keys` of its function with `type` 0, or
/// the `step_keys` with `type` 1 (see `PadKeys`). `function` is the button function's position in
/// the record, 102 to 108. Some functions only work while the screen requests them.
void icase_joy_act_req(GameLib& app, int function, int type);

}  // namespace seirinki
