#pragma once

namespace seirinki {
struct GameLib;

// An ordered list of steps that brings saves of older versions up to date. Each save stores how
// many of the steps were applied to it. If you add a step, keep a save from before it for the test.

/// Returns the version of an up-to-date save: the number of steps.
int latest_save_version();

/// Registers the upgrade of every loaded save, and marks every new game as up to date.
void register_upgrades(GameLib& app);

/// Runs the steps that the current game still needs.
void upgrade_save(GameLib& app);

}  // namespace seirinki
