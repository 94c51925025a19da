#pragma once

namespace seirinki {
struct GameLib;

// When a character says a line while the party walks to a clicked place, the party stops, and walks
// on by itself afterwards.

/// The way that is interrupted. Places are in dots of the map.
struct InterruptedWay {
    int target = 0;              ///< what was clicked, as in field/actors/tap_walk.h; 0 for no way
    int wish_x = 0, wish_y = 0;  ///< the place that was clicked
    int from_x = 0, from_y = 0;  ///< where the party was stopped
    int advice = 0;              ///< `place::guide_step` then: what the party had to do next
    int departures = 0;          ///< how many maps and battles had begun by then
};

/// Called in each frame of a scene. Stops the party and stores its way. If the player does more
/// than read on, the way is forgotten: the player has something else in mind.
void interrupt_way(GameLib& app);

/// Called in each frame in which the party is free. Lets it walk on, unless more has happened in
/// the scene than words.
void take_up_way(GameLib& app);

}  // namespace seirinki
