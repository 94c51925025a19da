#pragma once

namespace seirinki {
struct GameLib;

/// Rolls whether a battler counterattacks.
bool IsBtlCounter(GameLib& app, int idx);
/// Starts a normal attack against the attacker if the battler is able to counterattack and the roll
/// succeeds. A counterattack never triggers another one.
void BtlCounterAttackChk(GameLib& app, int idx);

}  // namespace seirinki
