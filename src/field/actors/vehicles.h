#pragma once

#include "state/types.h"

namespace seirinki {
struct GameLib;

// A ship and an airship travel on the world map. While the party isn't aboard, they are field
// characters 1 and 2 there.

/// The vehicles. On the world map, each is also the field character with this number.
enum class Vehicle : int { ship = 1, airship = 2, third = 3 };
inline constexpr int kShipCharacter = static_cast<int>(Vehicle::ship),
                     kAirshipCharacter = static_cast<int>(Vehicle::airship),
                     kThirdVehicleCharacter = static_cast<int>(Vehicle::third);

inline constexpr int kFlightMusic = 0;  ///< number of the music in the airship

/// Whether a vehicle is parked on the world map.
bool world_flg_ride_map_get(const GameLib& app, Vehicle vehicle);
inline constexpr int kNotParked = 0, kParked = 1;
void world_flg_ride_map_set(GameLib& app, Vehicle vehicle, int parked);

/// Where a vehicle was left, in pixels.
struct ParkingPlace {
    int x, y, facing;
};
ParkingPlace world_ride_pos_get(const GameLib& app, Vehicle vehicle);
void world_ride_pos_set(GameLib& app, Vehicle vehicle, const ParkingPlace& place);

/// Returns the ship if the party stands beside its picture and looks at it, else -1. Because of the
/// sail, the picture extends far above the ship's own position.
int adjacent_ship(const GameLib& app);

/// Values of `ship_btn_ctrl_typ`: what the confirm button does with a vehicle.
enum class VehicleAction : int { none, leave, take_off, board };

/// Returns what the ship can do: `leave` = the party goes ashore ahead, `take_off` = the party
/// can't go ashore there, but the ship takes off and becomes the airship.
VehicleAction ship_oriru_chk(GameLib& app);
/// Returns what the airship could land on, at its own position or at the nearest cell, or `none` if
/// it can't land there.
enum class Landing { none, land, sea };
enum class LandingSpot { own_position, nearest_cell };
Landing airship_oriru_chk(GameLib& app, LandingSpot spot);

/// Stores what the confirm button would do with a vehicle now. `ahead` is the field character in
/// front of the party, or -1.
void ship_btn_ctrl(GameLib& app, int ahead);
/// Handles the confirm key: boards the airship, lands it or goes ashore from the ship. The party
/// boards the ship through an event.
void GetOffShipCtrl(GameLib& app);
/// Puts the party on foot after it has flown into a place through a warp for airships. The airship
/// stays where it left the world map.
void changeCharAirShipWorp2Char(GameLib& app);
/// Runs one frame in which the airship rises, sinks or slides to the cell where it lands. Returns
/// false if it does none of these.
bool update_airship(GameLib& app);

}  // namespace seirinki
