#pragma once

#include <vector>

namespace seirinki {
struct GameLib;
struct Dot;

// A warp is an area that leads to another place. One character, the warp character, represents the
// warp that the player touches: it takes that warp's place and destination, and its event makes the
// journey.

/// Collects the warps of the script and of the map's file. It runs each time the script renews the
/// map's characters: warps of the script can come and go, those of the file stay.
void worp_make_ctrl(GameLib& app);

/// The warp that `num` touches at a place, -1 for none. For the player this sets up the warp
/// character and returns its number; for townspeople it returns the number of the warp.
int gctrl_worp_hit_chk(GameLib& app, int num, int x, int y);

/// The last warp that the body of `num` touches at a place, -1 for none.
int gctrl_worp_idx_search(const GameLib& app, int num, int x, int y);
/// Whether a warp keeps a character from entering it. Some warps let the player in only while a
/// direction key is held, or when the warp itself was tapped.
bool held_by_warp(const GameLib& app, int num, int x, int y);
/// The last warp that contains the middle of the cell at (x, y), -1 for none.
int map_worp_chk(const GameLib& app, int x, int y);

/// For each scroll area of the map: the door of the shown area that leads there, directly or
/// through other areas; -1 for none. A locked door only counts where no other one leads. The first
/// area is the way out and never has a door here.
std::vector<int> doors_to_areas(const GameLib& app);

/// Switches the warp character off.
void worp_chr_clr(GameLib& app);
bool isAirShipWorpType(const GameLib& app);

/// Moves the player, and all who follow, to a place on this map.
void chara_worp(GameLib& app, int x, int y, int facing);
/// The place where the party enters this map; `otherwise` if the map has no entrance.
Dot map_entrance(const GameLib& app, Dot otherwise);
/// Moves a character to a place on this map. If it is the leader, the view jumps along.
void gctrl_chara_worp(GameLib& app, int num, int x, int y, int facing);

/// Lets the player appear where the last warp leads, the next time it is created.
void worp_char_make_set(GameLib& app);

/// Keeps the player from walking straight back into a warp: after going up into one and coming out
/// facing down, no key counts until the up key is released.
void reverse_warp_delete_move_key(GameLib& app);

}  // namespace seirinki
