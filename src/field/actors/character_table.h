#pragma once

#include "field/actors/bodies.h"

namespace seirinki {

// Every person and thing on a map has one of 229 slots. Slot 0 is the party, 1 the ship and 2 the
// airship on the world map; treasure boxes follow the characters of the script.

/// Resets the field for a new visit of a map: no characters, nothing under way, no menu open. Also
/// called when a saved game continues (state/map_visit.h).
void gctrl_gchr_init(GameLib& app);
void gctrl_game_init(GameLib& app);

/// Puts a character back to the place and the facing with which it was created.
void gchr_Reset(GameLib& app, int num);

/// Places the party (slot 0 or 1) where it stands or, after a warp, at the warp's destination.
void gctrl_play_make(GameLib& app, int num);

/// Puts a character at a place and makes that its target, so that it stays there.
void move_character(GameLib& app, int num, int x, int y);
/// The same, and `gchr_Reset` returns the character to this place from now on.
void place_character(GameLib& app, int num, int x, int y);
void face(GameLib& app, int num, int facing);

// The party also has an exact place in 1/65536 dots, so that it can walk at any speed. These set
// that place, and its facing, to the character's own.
void gctrl_play_pos_set(GameLib& app, int num);
void gctrl_play_muki_set(GameLib& app, int num);

/// Whether the player's body is a step shorter, so that it fits through gaps more easily: on foot,
/// when the player steers freely instead of along a route.
bool isPlayerHoseiY(const GameLib& app, int num);
void ResetAtrSizePlayer(GameLib& app);

/// Most characters are drawn this many dots above their place.
inline constexpr int DispHoseiY = 10;
bool isDispHoseiY(const GameLib& app, int num);

/// The cell size, in dots, of the grid on which the player walks to a tapped place.
int route_cell(const GameLib& app);

}  // namespace seirinki
