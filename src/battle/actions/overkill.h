#pragma once

#include <cstdint>

namespace seirinki {
struct GameLib;

// Damage beyond an enemy's HP, which pays, and healing that later hits harder.

/// Adds a filed change of an enemy's HP to the damage of this turn.
void BtlTotalDamageSet(GameLib& app, int idx, std::int64_t amount);
/// Counts a hit that an enemy could not survive, and pays the actor for it.
void BtlOverKillChk(GameLib& app, int idx, int kind);

/// Whether somebody can't fall at all.
bool BtlNonDeathChk(const GameLib& app, int idx);

/// Remembers how much a member of the party was healed.
void SetOverHealDamUpValue(GameLib& app, int idx, std::int64_t healed);
/// Heals HP and EP by so many percent, as equipment does.
void BtlSoubiKoukaHealSet(GameLib& app, int idx, int percent, int wait);

}  // namespace seirinki
