#pragma once

#include <cstdint>

namespace seirinki {
struct GameLib;

// The total damage of a turn. The displayed number grows in steps until it reaches the total.

/// Adds damage to the total, which then grows in several steps.
void AddTotalDamageReq(GameLib& app, std::int64_t amount);
/// Returns the number of steps in which the total grows by an amount. Large amounts take more
/// steps. If there are several targets, they share the steps.
int GetTotalDamageBunkatuValue(const GameLib& app, std::int64_t amount);
/// Carries out the steps whose time has come, which increases the displayed total. Call once per
/// frame.
void AddTotalDamageReqCtrl(GameLib& app);

/// Whether the current command hits several times.
bool IsBtlMultiAttackType(const GameLib& app);

// Not called yet: the function below.

/// Resets the total to 0.
void TotalDamageWorkRefresh(GameLib& app);

}  // namespace seirinki
