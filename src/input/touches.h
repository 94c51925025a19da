#pragma once

namespace seirinki {
struct GameLib;

/// The frame's touch step: the back key, pad buttons, then every finger, which presses, moves over
/// and leaves the keys that the last frame drew.
void onTouchEvent(GameLib& app);

/// The virtual pad lets go when no finger is on it any more.
void sys_touch_ctrl(GameLib& app);

/// Forgets where fingers are, began and ended in this frame.
void touch_pos_clr(GameLib& app);

/// Whether a finger was down in this frame or in the one before.
bool touch_posi_ctrl(const GameLib& app);

/// Drops every finger with the keys that it holds.
void touch_ctrl_init(GameLib& app);

}  // namespace seirinki
