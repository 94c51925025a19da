#pragma once

#include <cstdint>

namespace seirinki {
struct GameLib;

// The total damage of a turn, as the screen counts it up.

/// Adds damage to the total, which then grows in several steps.
void AddTotalDamageReq(GameLib& app, std::int64_t amount);
/// Returns the number of steps in which the total grows by an amount. Large amounts take more
/// steps. If there are several targets, they share the steps.
int GetTotalDamageBunkatuValue(const GameLib& app, std::int64_t amount);
/// Adds the steps that are due to the total. Call once per frame.
void AddTotalDamageReqCtrl(GameLib& app);

/// Whether the current command hits several times.
bool IsBtlMultiAttackType(const GameLib& app);

// Not called yet.

/// Resets the total to 0.
void TotalDamageWorkRefresh(GameLib& app);

}  // namespace seirinki
