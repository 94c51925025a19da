#include "core/save_upgrades.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "core/phases.h"
#include "devtools/start_point.h"
#include "state/save_layout.h"
#include "support/paths.h"
#include "support/whole_game.h"

namespace seirinki {
namespace {

/// The folder `games` holds a save of each version. Before you write the next upgrade, add
/// one of the current version: any `savedataN` of a storage folder will do.
TEST(SaveUpgrades, SavesOfEveryVersionCanBeContinued) {
    for (int version = 0; version <= latest_save_version(); ++version) {
        SCOPED_TRACE(version);
        const std::string file =
            source_folder() + "/tests/core/games/version_" + std::to_string(version) + ".save";
        ASSERT_TRUE(std::filesystem::exists(file));
        Game game;
        start_in_story(game.machine, game.app, {.save_file = file}, "");
        EXPECT_EQ(game.app.gamPha, kPhaseField);
        EXPECT_EQ(get(game.app, saved::save_version), latest_save_version());
        EXPECT_GT(get(game.app, saved::battle_pass_points), 0);
    }
}

}  // namespace
}  // namespace seirinki
