#pragma once

namespace seirinki {
struct GameLib;

/// Draws whether a battler strikes back.
bool IsBtlCounter(GameLib& app, int idx);
/// Lets a battler strike back at the attacker with a normal attack that begins at once, if it is
/// able to and the draw succeeds. A counterattack can't be answered with another one.
void BtlCounterAttackChk(GameLib& app, int idx);

}  // namespace seirinki
