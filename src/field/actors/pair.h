#pragma once

namespace seirinki {
struct GameLib;

// On a map with a `partner`, two members of the party can separate: the player controls one of them
// while the other waits, for example on a floor plate or a travelling floor. The key that changes
// the leader on other maps switches between the two. When one speaks to the other, they continue
// together. If the next map also has a `partner`, the two can be on different maps.

inline constexpr int kPartnerType = 4;  ///< `gchr_spc_type` of the member that waits

/// Whether the two members are separated. Always false on a map without a `partner`.
bool is_pair_separated(const GameLib& app);
/// Sets up the partner when a map's characters are created. `was_restored`: its position was saved
/// and has already been restored.
void set_up_partner(GameLib& app, int num, bool was_restored);
/// Stores where the partner waits when the member that the player controls leaves the map.
void store_partner(GameLib& app);
/// Reunites the two members, who then continue together.
void reunite_with_partner(GameLib& app);
/// Handles the key for changing the leader: separates the two members if they are together, else
/// switches to the one that waits. Returns false on a map without a `partner`.
bool separate_or_switch(GameLib& app);
/// Switches to the member that waits, and to that member's map if it is a different one.
void ply_main_chg(GameLib& app);
/// Lets the two members pass through each other as long as they overlap. Call once per field frame.
void update_pair_collision(GameLib& app);

}  // namespace seirinki
