#pragma once

#include <cstdint>

#include "field/actors/bodies.h"
#include "state/engine_input.h"

namespace seirinki {

// A tap on the map is where the player walks: along a route around walls (mode 0 of the option), or
// straight there (mode 1). Every frame it becomes direction keys.

/// What was tapped: ground, a character by its number, or one of these.
inline constexpr int kTappedGround = -1, kTappedWarp = 1000, kTappedWall = 9999;

/// What stands or lies at a dot of the map.
int what_is_at(GameLib& app, Dot at);
/// The dot of the map that is shown at a place of the screen.
Dot dot_of_map(const GameLib& app, int x, int y);

/// Whether something to press lies above the map at a place of the screen.
bool on_a_button(const GameLib& app, Point at);
/// Whether the finger holds one, or the pad: it means nobody behind it.
bool presses_button(const GameLib& app);
/// Where a finger has come down: until it is drawn away or stays it means that, and no new way. One
/// that was down before steers.
void note_finger(GameLib& app);

/// Takes a new tap, and puts the keys towards the target into `keys` if none is held.
void touch_pos_chg_key(GameLib& app, std::int64_t& keys, int speed);
/// The keys towards the target in this frame.
std::int64_t ply_next_pos_key_get(GameLib& app);
/// The player walks nowhere any more.
void ply_next_pos_init(GameLib& app);
/// Ground, a jump or a rail has taken the player along: the way to a tapped place is looked for
/// anew.
void resume_way(GameLib& app);
/// Sets out anew for a place that was tapped before. False when nothing leads there.
bool walk_on_to(GameLib& app, Dot at, int target);
/// Whether somebody follows a route.
bool touch_mov_cel_chk(const GameLib& app, int num);

/// The map went around, and the player was moved by so many dots: the target moves too.
void route_search_loop(GameLib& app, int dx, int dy);

}  // namespace seirinki
