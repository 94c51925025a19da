#pragma once

namespace seirinki {
struct GameLib;

/// What happens to whoever's turn begins, once a frame until the phase of the battle moves on: it
/// recovers, suffers from poison, its states run down, and it may be unable to act.
void BtlStatusChk(GameLib& app);

/// Poison's loss of HP, when it was `poisoner` who gave it (-1 nobody).
int GetPoisonDamage(const GameLib& app, int idx, int poisoner);

}  // namespace seirinki
