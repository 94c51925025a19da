#pragma once

namespace seirinki {
struct GameLib;

/// Whether a battler strikes back now.
bool IsBtlCounter(GameLib& app, int idx);
/// Lets a battler strike back at whoever acts, if it can and does: a normal attack that begins at
/// once. Nobody answers a counterattack.
void BtlCounterAttackChk(GameLib& app, int idx);

}  // namespace seirinki
