#pragma once

namespace seirinki {
struct GameLib;

// A lost battle can be fought again from its beginning, as often as the player likes.

/// Remembers the party's order; `PartyDataRestore` brings it back after the battle.
void PartyDataBackup(GameLib& app);
void PartyDataRestore(GameLib& app);

/// Remembers the whole game as it is when a battle begins.
void BtlRetryInit(GameLib& app);
/// Goes back there and begins again.
void BtlRetry(GameLib& app);

/// Battles in which nobody rises on the spot.
bool IsNoRestartBtl(const GameLib& app);

}  // namespace seirinki
