#pragma once

#include <optional>
#include <vector>

#include "field/actors/bodies.h"

namespace seirinki {

// The way to a tapped place, around walls, people and doors, on a grid of half cells. It is handed
// out corner by corner.

/// Looks for the shortest way from where the player stands to a tapped dot. `target` says what was
/// tapped (tap_walk.h): one stops where a person can be spoken to. Ground that nobody can stand on
/// is approached as near as possible. False when nothing leads there; the way before is kept then.
/// It leads around ground that hurts, unless that was tapped; where nothing leads around, it ends
/// there. With `walks_on` a few steps through it are better than a long way.
enum class BeforeHarm { stops, walks_on };
bool next_map_posi_get(GameLib& app, Dot to, int target, BeforeHarm harm = BeforeHarm::stops);
/// The next corner; none at the end of the way.
std::optional<Dot> next_map_posi_ctrl(GameLib& app);

/// Whether the half cell around a dot is firm ground.
bool can_stand_at(GameLib& app, Dot at);
/// All places to which a way leads from where the player stands, doors apart.
std::vector<Dot> ground_in_reach(GameLib& app);

/// Forgets the way; with `everything` also the map, and for a moment no new goal is taken.
enum class Forget { way, everything };
void route_ctrl_init(GameLib& app, Forget what);
/// Once a frame.
void route_ctrl_exec(GameLib& app);

}  // namespace seirinki
