#pragma once

// Who still lives, and who is in control of itself.

namespace seirinki {
struct GameLib;

/// Whom to count.
enum class Living : int {
    party = 0,     ///< with companions
    members = 1,   ///< without them
    summoned = 3,  ///< companions alone
    enemies = 4,
    own_enemies = 5  ///< without companions
};
/// Isolated battlers count as living.
int BtlLivingCountGet(const GameLib& app, Living who);
/// Companions of the party that live, and members that are down.
int BtlPlyHitogataCountGet(const GameLib& app);
int BtlChrDeadCountGet(const GameLib& app);
/// Members who live but get no turns: turned to rock, or isolated.
int BtlPlyStatusRockCountGet(const GameLib& app);

bool IsBtlAliveChr(const GameLib& app, int idx);
/// Whether a battler acts out of control: it attacks whomever it meets.
bool IsBtlBerserkerMode(const GameLib& app, int idx);

}  // namespace seirinki
