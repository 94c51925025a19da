#pragma once

#include "platform/download_state.h"
#include "runtime/resources.h"
#include "support/paths.h"
#include "support/test_game.h"

/// A game without a window for testing battles, with the enemies' stats loaded.
class BattleGame : public TestGame {
    rt::Resources resources_{assets_folder()};

  public:
    /// Starts a game with `members` party members. `seed` seeds the random numbers.
    explicit BattleGame(int members = 6, int seed = 1);

    /// Sets the level of all party members and restores their HP.
    void set_party_level(int level);

    /// Starts a battle against an enemy group and runs it up to the first turn.
    void start_battle(int group);
};
