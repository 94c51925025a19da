#pragma once

namespace seirinki {
struct GameLib;

/// Runs down what messages and moves of the map have left, before anything else in a frame.
void run_down_counters(GameLib& app);

/// A finger that has pressed a button or changed how the party is led sends nobody anywhere.
void reset_touch_route(GameLib& app);

}  // namespace seirinki
