#pragma once

namespace seirinki {
struct GameLib;

/// Draws a frame of the loading sign: a word and a figure that shakes, hops or spins. The movement
/// is chosen once, from the time of the first loading sign. `time` counts the caller's frames.
void draw_now_loading(GameLib& app, int time, int alpha);

}  // namespace seirinki
