#pragma once

namespace seirinki {
struct GameLib;

// A lost battle can be fought again from its beginning, as often as the player likes.

/// Save the party's order, and restore it after the battle.
void PartyDataBackup(GameLib& app);
void PartyDataRestore(GameLib& app);

/// Saves the complete state of the game at the start of a battle.
void BtlRetryInit(GameLib& app);
/// Restores the state saved by `BtlRetryInit`, and starts the battle again.
void BtlRetry(GameLib& app);

/// Whether the party can't be revived on the spot in this battle.
bool IsNoRestartBtl(const GameLib& app);

}  // namespace seirinki
