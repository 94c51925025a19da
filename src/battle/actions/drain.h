#pragma once

#include <cstdint>

namespace seirinki {
struct GameLib;

/// Called after a draining skill: turns the damage that each target took into HP, EP or break gauge
/// for the user, or for everybody on the user's side.
void BtlActionDrain(GameLib& app);
/// Does this for one target, which has taken `damage`.
void DrainCtrl(GameLib& app, std::int64_t damage, int wait);

/// Whether a battler throws energy back or blocks it. Skills that take EP spare such battlers.
bool IsMagicReflectAndMukouFlg(const GameLib& app, int idx);
/// Whether a battler resists an ailment that the actor doesn't resist.
bool IsAllowedToEmyTaiseiGet(const GameLib& app, int idx);

}  // namespace seirinki
