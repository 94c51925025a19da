#pragma once

#include <cstdint>

#include "field/actors/bodies.h"
#include "state/engine_input.h"

namespace seirinki {

// A tap on the map makes the player walk there: along a route around walls (mode 0 of the option),
// or straight (mode 1). In every frame the way is turned into direction keys.

/// What was tapped: a character by its number, ground, a wall, or a warp (its number +
/// `kTappedWarp`).
inline constexpr int kTappedGround = -1, kTappedWarp = 1000, kTappedWall = 9999;

/// What stands or lies at a dot of the map, in these numbers.
int what_is_at(GameLib& app, Dot at);
/// The dot of the map that is shown at a position of the screen.
Dot dot_of_map(const GameLib& app, int x, int y);

/// Whether a button covers the map at a position of the screen.
bool on_a_button(const GameLib& app, Point at);
/// Whether the finger holds a button or the pad, and so doesn't mean the map behind it.
bool presses_button(const GameLib& app);
/// Remembers where a finger has come down. Until it moves away, or stays for longer, it means that
/// place and starts no new way. A finger that was down before steers the party.
void note_finger(GameLib& app);

/// Accepts a new tap, and puts the keys towards the target into `keys` if no key is held.
void touch_pos_chg_key(GameLib& app, std::int64_t& keys, int speed);
/// The keys towards the target in this frame.
std::int64_t ply_next_pos_key_get(GameLib& app);
/// Ends the player's way to a tapped place.
void ply_next_pos_init(GameLib& app);
/// Searches the way to the tapped place again, after the ground, a jump or a rail has moved the
/// player.
void resume_way(GameLib& app);
/// Starts again for a place that was tapped before. False if nothing leads there.
bool walk_on_to(GameLib& app, Dot at, int target);
/// Whether a character follows a route to a tapped place.
bool touch_mov_cel_chk(const GameLib& app, int num);

/// Moves the target along when the map wraps around, which moves the player by so many dots.
void route_search_loop(GameLib& app, int dx, int dy);

}  // namespace seirinki
