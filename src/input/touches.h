#pragma once

namespace seirinki {
struct GameLib;

/// Handles the back key, the pad's buttons and then every finger of this frame. Fingers press, move
/// over and leave the keys that the last frame drew.
void onTouchEvent(GameLib& app, bool walks);

/// Releases the virtual pad when no finger is on it any more.
void sys_touch_ctrl(GameLib& app);

/// Clears the positions where fingers are, came down and lifted in this frame.
void touch_pos_clr(GameLib& app);

/// Whether a finger was down in this frame or in the one before.
bool touch_posi_ctrl(const GameLib& app);

/// Whether another finger is down beside the one that shows the party where to walk: the two may be
/// about to pinch. A hand that was already resting on the screen doesn't count.
bool fingers_together(const GameLib& app);

/// Whether the finger that shows the party where to walk has been down for longer than a tap lasts.
bool finger_stays(const GameLib& app);

/// Forgets every tracked finger, and which key it holds.
void touch_ctrl_init(GameLib& app);

}  // namespace seirinki
