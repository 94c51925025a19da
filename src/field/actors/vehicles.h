#pragma once

#include "state/types.h"

namespace seirinki {
struct GameLib;

// A ship and an airship travel on the world map. While the party isn't aboard, they are field
// characters 1 and 2 there.

/// The vehicles, with the numbers that `world_flg_ride_map_set` uses.
enum class Vehicle : int { ship = 1, airship = 2, third = 3 };
bool world_flg_ride_map_get(const GameLib& app, Vehicle vehicle);
void world_flg_ride_map_set(GameLib& app, Vehicle vehicle, int parked);

/// Return or set where a vehicle was left. `vehicle`: 0 = ship, 1 = airship. `axis`: 0 = x, 1 = y,
/// 2 = facing.
int world_ride_pos_get(const GameLib& app, int vehicle, int axis);
void world_ride_pos_set(GameLib& app, int vehicle, int axis, int value);

/// Returns the ship if the party stands beside its picture and looks at it, else -1. Because of the
/// sail, the picture extends far above the ship's own position.
int adjacent_ship(const GameLib& app);
/// Returns what the ship can do when the player presses the confirm button: `go_ashore` = the party
/// goes ashore ahead, `take_off` = the party can't go ashore there, but the ship takes off and
/// becomes the airship.
enum class ShipAction { none, go_ashore, take_off };
ShipAction ship_oriru_chk(GameLib& app);
/// Returns what the airship could land on, at its own position or at the nearest cell, or `none` if
/// it can't land there.
enum class Landing { none, land, sea };
Landing airship_oriru_chk(GameLib& app, bool nearest_cell);

/// Stores what the confirm button would do now. `ahead` is the vehicle in front of the party, or
/// -1.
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
