#pragma once

#include <cstdint>

namespace seirinki {
struct GameLib;

/// After a skill that drains: turns what it took from each target into HP, EP or gauge of its user
/// or of everybody on its side.
void BtlActionDrain(GameLib& app);
/// The part of one target.
void DrainCtrl(GameLib& app, std::int64_t damage, int wait);

/// Whether somebody throws energy back or blocks it; whoever takes EP leaves such battlers out.
bool IsMagicReflectAndMukouFlg(const GameLib& app, int idx);
/// Whether somebody resists an ailment that the actor doesn't.
bool IsAllowedToEmyTaiseiGet(const GameLib& app, int idx);

}  // namespace seirinki
