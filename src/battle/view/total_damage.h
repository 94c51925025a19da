#pragma once

#include <cstdint>

namespace seirinki {
struct GameLib;

// The damage that a turn has done, as the screen counts it up.

/// Lets the total grow by this much, in a few steps.
void AddTotalDamageReq(GameLib& app, std::int64_t amount);
/// In how many: large numbers take more, several targets share them.
int GetTotalDamageBunkatuValue(const GameLib& app, std::int64_t amount);
/// Once a frame: the steps that are due.
void AddTotalDamageReqCtrl(GameLib& app);

/// Whether the command being done hits several times.
bool IsBtlMultiAttackType(const GameLib& app);

// Nobody calls these yet; each says what it is for.

/// Begins at 0 again.
void TotalDamageWorkRefresh(GameLib& app);

}  // namespace seirinki
