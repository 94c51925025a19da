#pragma once

#include <cstdint>

namespace seirinki {
struct GameLib;

// The damage that a turn has done, as the screen counts it up.

/// Adds damage to the total, which then grows in a few steps.
void AddTotalDamageReq(GameLib& app, std::int64_t amount);
/// In how many steps the total grows by an amount: large numbers take more, and several targets
/// share them.
int GetTotalDamageBunkatuValue(const GameLib& app, std::int64_t amount);
/// Once a frame: adds the steps that are due to the total.
void AddTotalDamageReqCtrl(GameLib& app);

/// Whether the current command hits several times.
bool IsBtlMultiAttackType(const GameLib& app);

// Nobody calls these yet; each says what it is for.

/// Resets the total to 0.
void TotalDamageWorkRefresh(GameLib& app);

}  // namespace seirinki
