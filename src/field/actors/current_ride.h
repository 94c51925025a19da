/*
 * Reads the saved vehicle state anew on each call and sorts it into foot, ship and airship, so the
 * numbers of `Ride` must stay in step with existing saves.
 */
#pragma once

#include "state/game_lib.h"
#include "state/save_layout.h"

namespace seirinki {

/// The vehicle in which the player travels.
enum class Ride : int { none, ship, airship, airship_high, moored_ship };

inline Ride current_ride(const GameLib& app) {
    return static_cast<Ride>(get(app, saved::vehicle_state));
}
inline bool on_foot(const GameLib& app) { return current_ride(app) == Ride::none; }
inline bool in_airship(const GameLib& app) {
    return current_ride(app) == Ride::airship || current_ride(app) == Ride::airship_high;
}
inline bool in_ship(const GameLib& app) {
    return current_ride(app) == Ride::ship || current_ride(app) == Ride::moored_ship;
}
inline constexpr int kWorldMap = 0;  ///< the world map's number
// Negative map numbers count as the world map, too.
inline bool on_world_map(const GameLib& app) { return get(app, saved::map) <= kWorldMap; }

}  // namespace seirinki
