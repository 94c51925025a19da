#pragma once

#include <cstdint>

namespace seirinki {
struct GameLib;

// Damage beyond an enemy's HP (overkill), which earns rewards, and received healing that makes
// later attacks stronger.

/// Adds a filed change of an enemy's HP to the damage that the enemy takes in this turn.
void BtlTotalDamageSet(GameLib& app, int idx, std::int64_t amount);
/// Counts a hit as overkill if the damage filed so far takes all HP of the enemy. The actor's
/// equipment may give EP for it.
void BtlOverKillChk(GameLib& app, int idx, int kind);

/// Whether a battler can't fall at all.
bool BtlNonDeathChk(const GameLib& app, int idx);

/// Adds to the healing that a party member has received. Some skills and equipment turn it into
/// damage.
void SetOverHealDamUpValue(GameLib& app, int idx, std::int64_t healed);
/// Restores `percent` of a battler's maximum HP and EP, for equipment that heals.
void BtlSoubiKoukaHealSet(GameLib& app, int idx, int percent, int wait);

}  // namespace seirinki
