#pragma once

namespace seirinki {
struct GameLib;

/// Counts down the pauses that messages and moves of the map have set. Called before anything else
/// in a frame.
void run_down_counters(GameLib& app);

/// Cancels the walk to a touched place if that finger has pressed a button or changed how the party
/// is led.
void reset_touch_route(GameLib& app);

}  // namespace seirinki
