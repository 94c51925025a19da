#pragma once

#include <vector>

namespace seirinki {
struct GameLib;
struct Dot;

// A warp is an area that leads elsewhere. One character stands in for whichever warp the player
// touches: it moves there with the warp's destination, and its event makes the journey.

/// Gathers the warps of the script and of the map's file. The script makes the characters of a map
/// several times; its warps come and go, those of the file stay.
void worp_make_ctrl(GameLib& app);

/// Whether a mover at a place touches a warp. For the player the warp character is made ready and
/// is the answer; townspeople get the warp's number; -1 for none.
int gctrl_worp_hit_chk(GameLib& app, int num, int x, int y);

/// The last warp that the body of `num` touches at a place, -1 for none.
int gctrl_worp_idx_search(const GameLib& app, int num, int x, int y);
/// Some warps hold whoever stands in them without pressing a direction: is it so here?
bool held_by_warp(const GameLib& app, int num, int x, int y);
/// The last warp around the middle of a cell, -1 for none.
int map_worp_chk(const GameLib& app, int x, int y);

/// For each scroll area of the map the door of the shown one that leads further in there, also
/// through the rooms between; -1 for none. A locked one only leads where no other does. The way out,
/// to the first area, isn't looked for.
std::vector<int> doors_to_areas(const GameLib& app);

/// Switches the warp character off.
void worp_chr_clr(GameLib& app);
bool isAirShipWorpType(const GameLib& app);

/// Puts the player on a place of this map, with everybody who follows.
void chara_worp(GameLib& app, int x, int y, int facing);
/// Where one comes into this map; its own place on a map without an entrance.
Dot map_entrance(const GameLib& app, Dot otherwise);
/// Puts somebody on a place of this map; the view follows at once.
void gctrl_chara_worp(GameLib& app, int num, int x, int y, int facing);

/// The next time the player is made, it stands where the last warp leads.
void worp_char_make_set(GameLib& app);

/// Who went up into a warp and comes out facing down doesn't go up again before the key was let go.
void reverse_warp_delete_move_key(GameLib& app);

}  // namespace seirinki
