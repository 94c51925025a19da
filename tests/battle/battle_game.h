#pragma once

#include "platform/download_work.h"
#include "runtime/resources.h"
#include "support/paths.h"
#include "support/test_game.h"

/// A game that can fight: it has the statistics of enemies, and no window.
class BattleGame : public TestGame {
    rt::Resources files_{baked_files()};

  public:
    /// A party of so many, and the numbers that everything random comes from.
    explicit BattleGame(int members = 6, int seed = 1);

    /// Everybody reaches this level and is well.
    void raise_party(int level);

    /// Goes through the set-up of a battle against a group, up to the first turn.
    void meet(int group);
};
