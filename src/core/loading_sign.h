#pragma once

namespace seirinki {
struct GameLib;

/// One frame of the sign that something is being loaded: a word and a figure that shakes, hops or
/// spins, as the clock has it. `time` counts the caller's frames.
void draw_now_loading(GameLib& app, int time, int alpha);

}  // namespace seirinki
