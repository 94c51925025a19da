#pragma once

#include "state/types.h"

namespace seirinki {
struct GameLib;

// A ship and an airship travel the world map. While nobody is aboard, they stand there as field
// characters 1 and 2.

/// Which vehicle; the numbers are those of `world_flg_ride_map_set`.
enum class Vehicle : int { ship = 1, airship = 2, third = 3 };
bool world_flg_ride_map_get(const GameLib& app, Vehicle vehicle);
void world_flg_ride_map_set(GameLib& app, int vehicle, int parked);

/// Where a vehicle was left. Vehicle 0 is the ship, 1 the airship; axis 0 is x, 1 is y, 2 the
/// facing.
int world_ride_pos_get(const GameLib& app, int vehicle, int axis);
void world_ride_pos_set(GameLib& app, int vehicle, int axis, int at);

/// The ship, if the party stands beside its picture and looks at it; else -1. The picture reaches
/// far above the ship's own place, because of the sail.
int ship_beside(const GameLib& app);
/// Whether the party can go ashore ahead of the ship, or else whether the ship can take off.
enum class Shore { none, land, rises };
Shore ship_oriru_chk(GameLib& app);
/// What the airship could land on, at its own place or at the nearest cell; `none` if it can't land
/// there.
enum class Landing { none, land, sea };
Landing airship_oriru_chk(GameLib& app, bool nearest_cell);

/// Stores what the confirm button would do now. `ahead` is the vehicle ahead of the party, -1 for
/// none.
void ship_btn_ctrl(GameLib& app, int ahead);
/// Handles the confirm key: boards a vehicle, lands or goes ashore.
void GetOffShipCtrl(GameLib& app);
/// Sets the party on foot after it has flown into a place through a warp for airships. The airship
/// stays where it left the world map.
void changeCharAirShipWorp2Char(GameLib& app);
/// Runs one frame in which the airship rises, sinks or slides to the cell where it lands. False if
/// it does none of that.
bool airship_moves(GameLib& app);

}  // namespace seirinki
