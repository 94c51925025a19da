#pragma once

namespace seirinki {
struct GameLib;

/// The frame's touch step: the back key, pad buttons, then every finger, which presses, moves over
/// and leaves the keys that the last frame drew.
void onTouchEvent(GameLib& app, bool walks);

/// The virtual pad lets go when no finger is on it any more.
void sys_touch_ctrl(GameLib& app);

/// Forgets where fingers are, began and ended in this frame.
void touch_pos_clr(GameLib& app);

/// Whether a finger was down in this frame or in the one before.
bool touch_posi_ctrl(const GameLib& app);

/// Whether another finger is down beside the one that shows the way: they may be about to pinch. A
/// hand that has rested on the screen before doesn't count.
bool fingers_together(const GameLib& app);

/// Whether the finger that shows the way has been down for longer than a tap lasts.
bool finger_stays(const GameLib& app);

/// Drops every finger with the keys that it holds.
void touch_ctrl_init(GameLib& app);

}  // namespace seirinki
