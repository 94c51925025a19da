#pragma once

namespace seirinki {
struct GameLib;

/// Draws a frame of the loading sign: a word and a figure that shakes, hops or spins. The movement
/// depends on the time at which the sign first appears. Another one is chosen after a battle has
/// been loaded. `time` counts the caller's frames.
void draw_now_loading(GameLib& app, int time, int alpha);

}  // namespace seirinki
