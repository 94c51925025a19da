#pragma once

namespace seirinki {
struct GameLib;

// Before anything else the game checks its data bundles. Usually they were installed with it, and
// nothing more happens. If a file server is set, missing, damaged or outdated bundles are
// downloaded; the player is asked first.

/// Phase 60, which goes on with phase 61 in the same frame.
int data_set_up(GameLib& app);
int data_check(GameLib& app);

/// Whether the check is still running: neither complete nor failed nor cancelled.
bool download_runs(const GameLib& app);

}  // namespace seirinki
