#pragma once

#include <optional>

#include "field/actors/tap_walk.h"

namespace seirinki {
struct GameLib;

// When a character says a line while the party is walking to a clicked place, the party stops, and
// walks on automatically afterwards.

/// The interrupted route. Positions are in pixels of the map.
struct InterruptedRoute {
    std::optional<TapTarget> target{};  ///< what was clicked; none if no route was interrupted
    int goal_x = 0, goal_y = 0;         ///< the place that was clicked
    int stop_x = 0, stop_y = 0;         ///< where the party was stopped
    int guide_step = 0;       ///< `saved::guide_step` when the party was stopped: its next task
    int departure_count = 0;  ///< number of maps and battles started before the party was stopped
};

/// Call in each frame of a scene. Stops the party and stores its route. If the player does anything
/// but advance the text, the route is dropped, because the player has changed plans.
void interrupt_route(GameLib& app);

/// Call in each frame in which the party can move. Lets the party walk on, unless the scene has
/// done more than show text.
void resume_interrupted_route(GameLib& app);

}  // namespace seirinki
