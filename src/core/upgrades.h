#pragma once

namespace seirinki {
struct GameLib;

// What saved games of older versions need to go on in this one: one ordered list. Each saved game
// knows how much of it has been done. Who adds a step keeps a game from before it, for the test.

/// The version of games that are played now.
int newest_game_version();

/// Has new and loaded games brought up to date.
void connect_upgrades(GameLib& app);

/// Does what the game in play still needs.
void upgrade_game(GameLib& app);

}  // namespace seirinki
