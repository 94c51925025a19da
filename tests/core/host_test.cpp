#include "core/host.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <map>
#include <random>

#include "core/phases.h"
#include "platform/sound.h"
#include "runtime/machine.h"
#include "state/game_system.h"
#include "support/whole_game.h"

namespace seirinki {
namespace {

TEST(Host, GoesFromTheStartToTheTitleInItsFixedOrder) {
    Game game;
    std::vector<int> phases{game.app.gamPha};
    for (int i = 0; i < 1200 && phases.back() != kPhaseTitle; ++i) {
        game.frames(1);
        if (game.app.gamPha != phases.back()) phases.push_back(game.app.gamPha);
    }
    // Version, entry and set-up of the title run on into it in one frame.
    EXPECT_EQ(phases, (std::vector<int>{kPhaseBoot, kPhaseDownloadSetUp, kPhaseDownload, kPhaseLogo,
                                        kPhaseVersion, kPhaseTitle}));
}

TEST(Host, ComesBackFromEveryPauseWithPictureAndMusic) {
    Game game;
    std::mt19937 random(3);
    for (int i = 0; i < 200; ++i) {
        game.frames(static_cast<int>(random() % 12));
        switch (random() % 4) {
            case 0:
                game.machine.host.focus(random() % 2);
                break;
            case 1:
                game.machine.host.pause(random() % 2);
                break;
            case 2:
                game.machine.set_resolution(300 + static_cast<int>(random() % 700),
                                            200 + static_cast<int>(random() % 500), false);
                break;
            default:
                break;
        }
    }
    game.machine.host.pause(false);
    game.machine.host.focus(true);
    game.machine.set_resolution(640, 360, false);
    game.go_to_title();
    game.frames(600);
    EXPECT_GT(game.light(), 0.5);
    EXPECT_EQ(SndDrv::now_bgm(game.app), 0);
}

TEST(Host, TimeAwayIsNotPlayed) {
    Game game;
    game.go_to_title();
    game.frames(120);
    game.app.startGameTime = 1000;
    game.machine.host.focus(false);
    game.frames(60 * 5);
    game.machine.host.focus(true);
    game.frames(10);
    EXPECT_NEAR(static_cast<double>(game.app.startGameTime), 6000, 1000);
}

}  // namespace
}  // namespace seirinki
