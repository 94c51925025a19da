#pragma once

namespace seirinki {
struct GameLib;

/// Counts down the pauses set by messages and map movements. While no message window is open, also
/// resets the pauses for the next window and, if requested, removes the portraits. Call before
/// anything else in a frame.
void update_pause_counters(GameLib& app);

/// Cancels the walk to a touched place if the touch was used for something else
/// (`nowTapMoveCancelArea`), or if the bar of field buttons has just been opened or closed.
void reset_touch_route(GameLib& app);

}  // namespace seirinki
