#pragma once

#include <optional>

#include "field/actors/bodies.h"

namespace seirinki {

// The way to a tapped place, around walls, people and warps, on a grid of half cells. It is handed
// out corner by corner.

/// Answers for a new goal.
struct Goal {
    enum class Kind {
        refused,  ///< the player is there already, or has just used a key
        blocked,  ///< nobody can stand there: walk straight at it
        set,
    } kind = Kind::refused;
    Dot at{};
};
/// Looks at a new goal. `target` says what was tapped (tap_walk.h); `level` -1 keeps the map of the
/// last search.
Goal next_map_posi_get(GameLib& app, Dot from, Dot to, int target, int level);
/// The next corner from a place; none at the end of the way.
std::optional<Dot> next_map_posi_ctrl(GameLib& app, Dot from);

/// Forgets the way; with `everything` also the map, and for a moment no new goal is taken.
enum class Forget { way, everything };
void route_ctrl_init(GameLib& app, Forget what);
/// Once a frame.
void route_ctrl_exec(GameLib& app);

}  // namespace seirinki
