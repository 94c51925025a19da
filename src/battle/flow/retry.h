#pragma once

namespace seirinki {
struct GameLib;

// A lost battle can be fought again from its beginning, as often as the player likes.

/// Remembers the party's order; `PartyDataRestore` brings it back after the battle.
void PartyDataBackup(GameLib& app);
void PartyDataRestore(GameLib& app);

/// Remembers the whole game as it is when a battle begins.
void BtlRetryInit(GameLib& app);
/// Restores the game as it was then, and begins the battle again.
void BtlRetry(GameLib& app);

/// Whether the party can't be revived on the spot in this battle.
bool IsNoRestartBtl(const GameLib& app);

}  // namespace seirinki
