#pragma once

namespace seirinki {
struct GameLib;

/// Handles the start of a battler's turn. It is called once per frame until the phase of the battle
/// changes: the battler recovers, suffers from poison, its states are counted down, and it may be
/// unable to act.
void BtlStatusChk(GameLib& app);

/// The HP that poison takes in a turn; 0 if nobody has inflicted it (`poisoner` -1).
int GetPoisonDamage(const GameLib& app, int idx, int poisoner);

}  // namespace seirinki
