#pragma once

namespace seirinki {
struct GameLib;

/// Values of `pinch_flg`, the state of a gesture with two fingers.
namespace pinch {
enum : int { none, steady, closing, opening };
}

/// Handles the back key, the gamepad's buttons and then all touches of this frame. Touches act on
/// the keys that were drawn in the last frame.
void onTouchEvent(GameLib& app, bool can_walk);

/// Releases the virtual pad if no finger is on it any more.
void sys_touch_ctrl(GameLib& app);

/// Clears this frame's positions of fingers: current, first and last ones.
void touch_pos_clr(GameLib& app);

/// Whether a finger touched the screen in this frame or in the previous one.
bool touch_posi_ctrl(const GameLib& app);

/// Whether a second finger touches the screen besides the one that steers the party. The two may be
/// about to pinch. A hand that was already resting on the screen doesn't count.
bool has_second_finger(const GameLib& app);

/// Whether the finger that steers the party has touched the screen for longer than a tap.
bool is_long_touch(const GameLib& app);

/// Forgets all tracked fingers and the keys they hold.
void touch_ctrl_init(GameLib& app);

}  // namespace seirinki
