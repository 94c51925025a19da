#pragma once

#include "field/actors/bodies.h"

namespace seirinki {

// Everybody and everything that stands on a map has a slot among 229. Slot 0 is the party, 1 the
// ship and 2 the airship on the world map; treasure boxes follow the characters of the script.

/// Nobody is on the map yet, nothing goes on there, and no menu is open. Each visit of a map begins
/// so, also one that a saved game goes on with (state/map_visit.h).
void gctrl_gchr_init(GameLib& app);
void gctrl_game_init(GameLib& app);

/// Puts somebody back where and as they were made.
void gchr_Reset(GameLib& app, int num);

/// Places the party (slot 0 or 1) where it stands or, after a warp, where that leads.
void gctrl_play_make(GameLib& app, int num);

/// Puts somebody on a place; they want to go nowhere else.
void move_character(GameLib& app, int num, int x, int y);
/// The same, and it becomes the place that they were made at.
void place_character(GameLib& app, int num, int x, int y);
void face(GameLib& app, int num, int facing);

// The party also has a place in 1/65536 dots, so that it can walk at any speed.
void gctrl_play_pos_set(GameLib& app, int num);
void gctrl_play_muki_set(GameLib& app, int num);

/// With keys that walk freely, the player is a step shorter and fits through gaps more easily.
bool isPlayerHoseiY(const GameLib& app, int num);
void ResetAtrSizePlayer(GameLib& app);

/// Most are drawn a little above their place.
inline constexpr int DispHoseiY = 10;
bool isDispHoseiY(const GameLib& app, int num);

/// Cells of the grid on which ways to a tapped place are searched.
int route_cell(const GameLib& app);

}  // namespace seirinki
