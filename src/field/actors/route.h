#pragma once

#include <optional>
#include <vector>

#include "field/actors/bodies.h"

namespace seirinki {

// Finds the way to a tapped place around walls, people and doors, on a grid of half cells. The way
// is handed out corner by corner.

/// Searches the shortest way from the player to a tapped dot. False if nothing leads there; the
/// previous way is kept then. `target` says what was tapped (tap_walk.h). The way to a person ends
/// where they can be spoken to, and the way to ground where nobody can stand ends as near as
/// possible.
/// The way leads around ground that hurts, unless that ground was tapped. If nothing leads around
/// it, the way ends in front of it; with `walks_on` a few steps through it are preferred to a long
/// detour.
enum class BeforeHarm { stops, walks_on };
bool next_map_posi_get(GameLib& app, Dot to, int target, BeforeHarm harm = BeforeHarm::stops);
/// Removes and returns the next corner of the way; none at its end.
std::optional<Dot> next_map_posi_ctrl(GameLib& app);

/// Whether the half cell around a dot is firm ground.
bool can_stand_at(GameLib& app, Dot at);
/// All places that the player can walk to without going through a door.
std::vector<Dot> ground_in_reach(GameLib& app);

/// Forgets the way. With `everything` it also forgets the map used for the search, and accepts no
/// new goal for a few frames.
enum class Forget { way, everything };
void route_ctrl_init(GameLib& app, Forget what);
/// Counts down the search's waiting times. Call it once a frame.
void route_ctrl_exec(GameLib& app);

}  // namespace seirinki
