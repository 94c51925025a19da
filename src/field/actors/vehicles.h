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

/// Where a vehicle was left: vehicle 0 is the ship, 1 the airship; axis 2 its facing.
int world_ride_pos_get(const GameLib& app, int vehicle, int axis);
void world_ride_pos_set(GameLib& app, int vehicle, int axis, int at);

/// The ship, when the party stands where its picture touches the shore and looks there; else -1.
/// Its sail is higher than its place.
int ship_beside(const GameLib& app);
/// Whether the party may go ashore ahead of the ship, or the ship rise instead.
enum class Shore { none, land, rises };
Shore ship_oriru_chk(GameLib& app);
/// What lies below the airship, where it could come down: at its place, or at the nearest cell.
enum class Landing { none, land, sea };
Landing airship_oriru_chk(GameLib& app, bool nearest_cell);

/// Notes what the confirm button would do with the vehicle that stands ahead, -1 for none.
void ship_btn_ctrl(GameLib& app, int ahead);
/// The confirm key: boards, lands or goes ashore.
void GetOffShipCtrl(GameLib& app);
/// The party has flown into a place whose way is for airships, and goes on there on foot. The
/// airship stays where it left the world.
void changeCharAirShipWorp2Char(GameLib& app);
/// The airship rises, sinks or slides to the cell where it lands. False when it does none of that.
bool airship_moves(GameLib& app);

}  // namespace seirinki
