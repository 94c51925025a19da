#pragma once

namespace seirinki {
struct GameLib;

/// The player's own frame: walks on to its target, jumps. True while that keeps it busy.
bool leader_is_busy(GameLib& app);

/// One frame of anybody else: on to the target, turns, hops and shivers, then the next step of
/// those who walk all the time. `moved` when the frame went into a way.
enum class Frame { stood, moved };
Frame gchr_think(GameLib& app, int num);

}  // namespace seirinki
