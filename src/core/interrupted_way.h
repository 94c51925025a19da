#pragma once

namespace seirinki {
struct GameLib;

// Somebody says a line while the party walks to a clicked place: afterwards it goes on by itself.

/// That way, as long as it rests. Places are in dots of the map.
struct InterruptedWay {
    int target = 0;              ///< as field/actors/tap_walk.h says; 0 when there is none
    int wish_x = 0, wish_y = 0;  ///< what was clicked
    int from_x = 0, from_y = 0;  ///< where the party was stopped
    int advice = 0;              ///< what it had been told to do next
    int departures = 0;          ///< maps and battles before
};

/// In each frame of a scene: the way rests. Whoever does more than to read on has something else in
/// mind.
void interrupt_way(GameLib& app);

/// In each free frame: the party walks on, unless there was more to the scene than words.
void take_up_way(GameLib& app);

}  // namespace seirinki
