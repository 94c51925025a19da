#pragma once

namespace seirinki {
struct GameLib;

// When a character says a line while the party is walking to a clicked place, the party stops, and
// walks on automatically afterwards.

/// The interrupted route. Positions are in pixels of the map.
struct InterruptedWay {
    int target = 0;              ///< what was clicked, as in field/actors/tap_walk.h; 0 = no route
    int wish_x = 0, wish_y = 0;  ///< the place that was clicked
    int from_x = 0, from_y = 0;  ///< where the party was stopped
    int advice = 0;              ///< `place::guide_step` when the party was stopped: its next task
    int departures = 0;  ///< number of maps and battles started before the party was stopped
};

/// Call in each frame of a scene. Stops the party and stores its route. If the player does anything
/// but advance the text, the route is dropped, because the player has changed plans.
void interrupt_way(GameLib& app);

/// Call in each frame in which the party can move. Lets the party walk on, unless the scene has
/// done more than show text.
void take_up_way(GameLib& app);

}  // namespace seirinki
