#pragma once

namespace seirinki {
struct GameLib;

// An ordered list of steps brings saved games of older versions up to date. Each saved game stores
// how many of the steps it has had. If you add one, keep a saved game from before it for the test.

/// The version of a game that is up to date: the number of steps.
int newest_game_version();

/// Has every loaded game brought up to date, and every new game marked as such.
void connect_upgrades(GameLib& app);

/// Runs the steps that the game in play still needs.
void upgrade_game(GameLib& app);

}  // namespace seirinki
