#pragma once

#include <optional>
#include <vector>

#include "field/actors/character_flags.h"

namespace seirinki {
struct TapTarget;

// Finds the route to a tapped place around walls, people and doors, on a grid of half cells.
// Callers read the route corner by corner.

/// Searches for the shortest route from the player to a tapped position. Returns false if there is
/// none, and keeps the previous route in that case. `target` is what was tapped (tap_walk.h). The
/// route to a person ends where the player can speak to that person. The route to ground where the
/// player can't stand ends as close to it as possible. Routes avoid harmful ground, unless that
/// ground was tapped. If there is no route around it, the route ends in front of it. With
/// `cross`, a few steps through it are preferred to a long detour.
enum class HarmfulGround { avoid, cross };
bool next_map_posi_get(GameLib& app, PixelPosition position, const TapTarget& target,
                       HarmfulGround harm = HarmfulGround::avoid);
/// Removes and returns the next corner of the route, or returns no value at its end.
std::optional<PixelPosition> next_map_posi_ctrl(GameLib& app);

/// Whether the half cell at a position is ground that the party can walk on. Ignores characters.
bool is_walkable_ground(GameLib& app, PixelPosition position);
/// Returns all positions to which the player can walk without going through a door.
std::vector<PixelPosition> reachable_positions(GameLib& app);

/// Clears the route. With `all`, also clears the map used for the search, and accepts no new
/// goal for a few frames.
enum class RouteReset { route, all };
void route_ctrl_init(GameLib& app, RouteReset reset);
/// Call when the ground has changed, for example when a floor has moved, so that routes take the
/// new ground into account.
void discard_route_map(GameLib& app);
/// Counts down the waiting times of the search. Call once per frame.
void route_ctrl_exec(GameLib& app);

}  // namespace seirinki
