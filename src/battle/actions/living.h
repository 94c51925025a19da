#pragma once

// Which battlers are alive, and which are in control of themselves.

namespace seirinki {
struct GameLib;

/// The groups of battlers to count.
enum class Living : int {
    party = 0,     ///< with companions
    members = 1,   ///< without companions
    summoned = 3,  ///< only companions
    enemies = 4,
    own_enemies = 5  ///< without companions
};
/// The number of living battlers in a group. Isolated ones count as living.
int BtlLivingCountGet(const GameLib& app, Living who);
/// The number of living companions in the party; the number of party members that have fallen.
int BtlPlyHitogataCountGet(const GameLib& app);
int BtlChrDeadCountGet(const GameLib& app);
/// The number of living party members that get no turns, because they are turned to rock or
/// isolated.
int BtlPlyStatusRockCountGet(const GameLib& app);

bool IsBtlAliveChr(const GameLib& app, int idx);
/// Whether a battler is out of control: it takes no commands and attacks on its own.
bool IsBtlBerserkerMode(const GameLib& app, int idx);

}  // namespace seirinki
