#pragma once

namespace seirinki {
struct GameLib;

// Before anything else, the game checks its data bundles. Usually they were installed with the
// game, and nothing more happens. If a file server is set, missing, corrupted or outdated bundles
// are downloaded after asking the player.

/// Phase 60, which continues with phase 61 in the same frame.
int start_data_check(GameLib& app);
int run_data_check(GameLib& app);

/// Whether the check is still running: it hasn't completed, failed or been cancelled.
bool is_data_check_running(const GameLib& app);

}  // namespace seirinki
