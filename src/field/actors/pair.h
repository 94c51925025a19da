#pragma once

namespace seirinki {
struct GameLib;

// Where a map has a `partner`, two of the party can go separate ways: one is steered and the other
// waits, also on a floor plate or a travelling floor. The key that elsewhere puts the next one in
// front changes between them. Who speaks to the other walks on together with them. Where the next
// map has a `partner` as well, they can wait for each other on two maps.

inline constexpr int kPartner = 4;  ///< `gchr_spc_type` of the one who waits

/// Whether two of the party are on separate ways: never where nobody can wait for the other.
bool parted(const GameLib& app);
/// Somebody who can be left behind comes to the map. `known`: they were here when the game was
/// saved, and stand there again.
void partner_comes(GameLib& app, int num, bool known);
/// The one who is steered leaves the map.
void leave_partner(GameLib& app);
/// The two meet and go on together.
void meet_partner(GameLib& app);
/// The key for the change: who is together parts, who is apart changes. False where there is no
/// partner.
bool part_or_change(GameLib& app);
/// The one who waited is steered, on their map if that is another one.
void ply_main_chg(GameLib& app);
/// Once a field frame.
void run_pair(GameLib& app);

}  // namespace seirinki
