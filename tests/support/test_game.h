#pragma once

#include <memory>

#include "state/game_system.h"
#include "support/temporary_folder.h"

/// A game without a window, for testing game rules: `TestGame game; hen_gold_add(game.app, 5);`
class TestGame {
    std::unique_ptr<TemporaryFolder> saves_folder_;
    std::unique_ptr<seirinki::gameSystem> system_ = std::make_unique<seirinki::gameSystem>();

  public:
    TestGame();

    /// Starts a new game with this number of party members. Saves go to a temporary folder.
    TestGame& start_game(int members = 1);

    seirinki::gameSystem& sys = *system_;
    seirinki::GameLib& app = system_->gameLibWork;
};
