#pragma once

namespace seirinki {
struct GameLib;

// Before anything else the game makes sure of its data bundles. Installed with the game, they are
// only looked at. With a file server set, missing, damaged or old ones are fetched; the player is
// asked first.

/// Phase 60, which runs on into 61.
int data_set_up(GameLib& app);
int data_check(GameLib& app);

/// Whether the check runs and has not been cancelled yet.
bool download_runs(const GameLib& app);

}  // namespace seirinki
