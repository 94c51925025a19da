#pragma once

// Checks which battlers are alive and which are under control.

namespace seirinki {
struct GameLib;

/// Groups of battlers that can be counted.
enum class BattlerGroup : int {
    party = 0,     ///< including companions
    members = 1,   ///< without companions
    summoned = 3,  ///< only the companions of the party
    enemies = 4,
    unsummoned_enemies = 5  ///< without companions that enemies have called
};
/// Returns the number of living battlers in a group. Isolated battlers count as living.
int BtlLivingCountGet(const GameLib& app, BattlerGroup group);
/// `BtlPlyHitogataCountGet` returns the number of living companions in the party.
/// `BtlChrDeadCountGet` returns the number of dead party members.
int BtlPlyHitogataCountGet(const GameLib& app);
int BtlChrDeadCountGet(const GameLib& app);
/// Returns the number of living party members that get no turns because they are petrified or
/// isolated.
int BtlPlyStatusRockCountGet(const GameLib& app);

/// Whether a battler is removed from the fight for a few turns (see isolation.h).
bool is_isolated(const GameLib& app, int idx);
/// Whether a battler is alive. Isolated battlers count as living.
bool IsBtlAliveChr(const GameLib& app, int idx);
/// Whether a battler is out of control, so that it takes no commands and attacks on its own.
bool IsBtlBerserkerMode(const GameLib& app, int idx);

}  // namespace seirinki
