/*
 * Answers from the saved state alone how the party travels and whether it is on the world map.
 */
#pragma once

#include "state/game_lib.h"
#include "state/save_map.h"

namespace seirinki {

/// The vehicle in which the player travels.
enum class Ride : int { none, ship, airship, airship_high, moored_ship };

// The cast is unchecked, so saves depend on the order of `Ride`: 4 means `moored_ship`.
inline Ride ride_of(const GameLib& app) { return static_cast<Ride>(get(app, place::ride_state)); }
inline bool on_foot(const GameLib& app) { return ride_of(app) == Ride::none; }
inline bool in_airship(const GameLib& app) {
    return ride_of(app) == Ride::airship || ride_of(app) == Ride::airship_high;
}
// A moored ship counts too, so `on_foot` is false then.
inline bool in_ship(const GameLib& app) {
    return ride_of(app) == Ride::ship || ride_of(app) == Ride::moored_ship;
}
inline bool on_world_map(const GameLib& app) { return get(app, place::map) < 1; }

}  // namespace seirinki
