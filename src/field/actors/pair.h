#pragma once

namespace seirinki {
struct GameLib;

// On a map with a `partner`, two members of the party can separate: the player steers one, and the
// other waits, for example on a floor plate or a travelling floor. The key that changes the leader
// elsewhere switches between the two. When one speaks to the other, they walk on together. If the
// next map has a `partner` as well, the two can be on different maps.

inline constexpr int kPartner = 4;  ///< `gchr_spc_type` of the member who waits

/// Whether the two are separated; never on a map without a `partner`.
bool parted(const GameLib& app);
/// Sets up the partner when a map's characters are created. `known`: its place was saved, and it
/// stands there again.
void partner_comes(GameLib& app, int num, bool known);
/// Stores where the other one waits, when the member whom the player steers leaves the map.
void leave_partner(GameLib& app);
/// Reunites the two, who then walk on together.
void meet_partner(GameLib& app);
/// Handles the key for changing the leader: separates the two if they are together, else switches
/// to the one who waits. False on a map without a `partner`.
bool part_or_change(GameLib& app);
/// Switches to the member who waits, and to that member's map if it is another one.
void ply_main_chg(GameLib& app);
/// Lets the two pass through each other as long as they stand in the same place. Once a field
/// frame.
void run_pair(GameLib& app);

}  // namespace seirinki
