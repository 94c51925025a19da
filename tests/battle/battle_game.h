#pragma once

#include "platform/download_work.h"
#include "runtime/resources.h"
#include "support/paths.h"
#include "support/test_game.h"

/// A game without a window in which battles can be fought: it has loaded the enemies' stats.
class BattleGame : public TestGame {
    rt::Resources files_{baked_files()};

  public:
    /// Begins with a party of `members`; `seed` starts the random numbers.
    explicit BattleGame(int members = 6, int seed = 1);

    /// Raises all party members to this level, with full HP.
    void raise_party(int level);

    /// Sets up a battle against an enemy group, up to the first turn.
    void meet(int group);
};
