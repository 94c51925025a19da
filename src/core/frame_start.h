#pragma once

namespace seirinki {
struct GameLib;

/// Counts down the pauses set by messages and map movements. Call before anything else in a frame.
void run_down_counters(GameLib& app);

/// Cancels the walk to a touched place if the same touch has pressed a button or changed how the
/// party is led.
void reset_touch_route(GameLib& app);

}  // namespace seirinki
