#pragma once

#include <optional>
#include <vector>

namespace seirinki {
struct GameLib;
struct PixelPosition;
struct PixelRect;

// A warp is an area that leads to another place. One character, the warp character, represents the
// warp that the player touches: it takes over that warp's position and destination, and its event
// starts the journey.

/// Returns the area of a warp, in pixels.
PixelRect warp_area(const GameLib& app, int warp);
/// Returns where the player arrives after going through a warp.
PixelPosition warp_exit(const GameLib& app, int warp);
/// Returns the map to which a warp leads, or none if it leads to another place on this map.
std::optional<int> warp_exit_map(const GameLib& app, int warp);
/// Collects the warps of the script and of the map's file. Runs each time the script updates the
/// map's characters. Warps of the script can appear and disappear, those of the file always stay.
void worp_make_ctrl(GameLib& app);

/// Returns the warp that `num` touches at a position, or -1 if there is none. For the player, sets
/// up the warp character and returns its number. For townspeople, returns the number of the warp.
int gctrl_worp_hit_chk(GameLib& app, int num, int x, int y);

/// Returns the last warp that the body of `num` touches at a position, or -1 if there is none.
int gctrl_worp_idx_search(const GameLib& app, int num, int x, int y);
/// Whether a warp prevents a character from entering it. Some warps let the player in only while a
/// direction key is held, or if the warp itself was tapped.
bool is_blocked_by_warp(const GameLib& app, int num, int x, int y);
/// Returns the last warp that contains the middle of the cell at (x, y), or -1 if there is none.
int map_worp_chk(const GameLib& app, int x, int y);

/// Returns one door for each scroll area of the map: the door in the visible area that leads there,
/// directly or through other areas, or -1 if there is none. A locked door is only used if no other
/// door leads there. The entry of area 0 is always -1. In a town, area 0 is the part outdoors.
std::vector<int> doors_to_areas(const GameLib& app);

/// Switches off the warp character.
void worp_chr_clr(GameLib& app);
bool isAirShipWorpType(const GameLib& app);

/// Moves the player and its followers to a position on this map. If a closing iris has been
/// requested (`efe_wait_pha`), does so only when the iris has closed.
void chara_worp(GameLib& app, int x, int y, int facing);
/// Returns the position where the party enters this map, or `fallback` if the map has no entrance.
PixelPosition map_entrance(const GameLib& app, PixelPosition fallback);
/// Moves a character to a position on this map. If it is the leader, the view jumps there too.
void gctrl_chara_worp(GameLib& app, int num, int x, int y, int facing);

/// Makes the player appear at the last warp's destination the next time that it is created.
void worp_char_make_set(GameLib& app);

/// Prevents the player from walking straight back into a warp. If the player entered it facing up
/// and comes out facing down, all keys are ignored until the up key is released.
void reverse_warp_delete_move_key(GameLib& app);

}  // namespace seirinki
