// Runs battles against random groups, including rendering, to the end. None of them may hang or
// leave anything in the scene. BATTLES=300 sets their number, SEED selects others.

#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <random>

#include "battle/flow/phases.h"
#include "data/tables/encounters.h"
#include "data/tables/enemies.h"
#include "devtools/start_point.h"
#include "runtime/scene.h"
#include "state/save_layout.h"
#include "support/by_tactics.h"
#include "support/paths.h"
#include "support/whole_game.h"

using namespace seirinki;

namespace {

int environment_number(const char* name, int default_value) {
    const char* value = std::getenv(name);
    return value ? std::atoi(value) : default_value;
}

int count_objects(const std::vector<rt::Object*>& objects) {
    int all = static_cast<int>(objects.size());
    for (const rt::Object* object : objects) all += count_objects(object->children());
    return all;
}

bool has_monsters(int group) {
    return std::ranges::any_of(GDAT::monster_group_tbl[group], [](int who) { return who != -1; });
}

int random_group(std::mt19937& random) {
    for (;;) {
        const unsigned group = random() % static_cast<unsigned>(GDAT::monster_group_tbl.size());
        if (has_monsters(static_cast<int>(group))) return static_cast<int>(group);
    }
}

/// The level of a party that meets this group: two above its strongest monster.
int level_for_group(int group) {
    // How many cells the row of a random group has, and how many of them contain monsters.
    constexpr int kDrawn = 10, kKinds = 4;
    const List<int> row = GDAT::monster_group_tbl[group];
    const int end = row.size() == kDrawn ? kKinds : row.size();
    int highest = 1;
    for (int i = 0; i < end; ++i) {
        if (row[i] >= 0) highest = std::max(highest, GDAT::monster_dat_tbl2[row[i]].level);
    }
    return std::min(highest + 2, 999);
}

/// Lets the party fight automatically, with so many HP that it hardly ever falls.
bool fight(Game& game, int group) {
    constexpr int kLongest = 40'000;
    GameLib& app = game.app;
    set(app, saved::monster_group, group);
    app.gamPha = kPhaseBattleStart;
    for (int frame = 0; frame < kLongest && app.gamPha != kPhaseField; ++frame) {
        app.sys->ply_speed = app.sys->old_ply_speed = 3;
        // Halves the enemies' HP now and then, in case they are too strong.
        if (frame % 400 == 399) {
            for (int idx = app.btl_ply_max; idx < app.btl_chr_max; ++idx) {
                app.btl_chr_hp[idx] = app.btl_chr_hp_write[idx] = (app.btl_chr_hp[idx] + 1) / 2;
            }
        }
        for (int idx = 0; idx < app.btl_ply_max && app.gamPha == kPhaseBattle; ++idx) {
            if (app.btl_chr_hp[idx] > 0) app.btl_chr_hp[idx] = 9'999'999;
        }
        if (app.gamPha == kPhaseGameOver) {  // some attacks defeat anyone: the party rises again
            game.send_key(rt::Key::enter, false);
            for (const rt::Key key : {rt::Key::enter, rt::Key::left, rt::Key::enter}) {
                game.run_frames(20);
                game.press(key);
            }
            continue;
        }
        if (frame % 12 == 0)
            game.send_key(rt::Key::enter, app.btl_pha != battle_phase::command && frame % 24 == 0);
        game.run_frames();
    }
    game.send_key(rt::Key::enter, false);
    game.run_frames(40);
    return app.gamPha == kPhaseField;
}

}  // namespace

TEST(ManyBattles, EndAndLeaveNothingBehind) {
    Game game;
    GameLib& app = game.app;
    start_in_story(game.machine, app, {.level = 900, .monster_group = 1, .party = "all"},
                   assets_folder() + "/story/quests.txt");
    app.sys->BtlPlyCommandCtrl = choose_by_tactics;
    set_by_name(app, "stones=90000");
    set(app, saved::option_quick_win, 0);
    set(app, saved::option_sharing, 0);  // don't ask whether to share strong blows
    ASSERT_TRUE(fight(game, 1));
    const int before = count_objects(game.machine.scene.roots());
    std::mt19937 random(static_cast<unsigned>(environment_number("SEED", 1)));
    for (int i = 0; i < environment_number("BATTLES", 12); ++i) {
        const int group = random_group(random);
        SCOPED_TRACE("group " + std::to_string(group));
        ASSERT_TRUE(fight(game, group)) << "phases " << app.gamPha << ", " << app.btl_pha;
        ASSERT_EQ(count_objects(game.machine.scene.roots()), before);
    }
}

/// When the player gives up after a defeat, nothing of the battle is left on the map.
TEST(LostBattles, LeaveNothingBehind) {
    constexpr int kTooStrong = 200;
    Game game;
    GameLib& app = game.app;
    start_in_story(game.machine, app,
                   {.level = 2, .monster_group = kTooStrong, .settings = {"B[655]=1"}},
                   assets_folder() + "/story/quests.txt");
    const auto give_up = [&] {
        for (int frame = 0; frame < 9000 && app.gamPha != kPhaseGameOver; ++frame) {
            if (frame % 40 == 0) game.send_key(rt::Key::enter, frame % 80 == 0);
            game.run_frames();
        }
        game.send_key(rt::Key::enter, false);
        game.run_frames(100);
        for (const rt::Key key : {rt::Key::up, rt::Key::enter, rt::Key::left, rt::Key::enter}) {
            game.run_frames(40);
            game.press(key);
        }
        for (int frame = 0; frame < 900 && app.gamPha != kPhaseField; ++frame) game.run_frames();
        ASSERT_EQ(app.gamPha, kPhaseField);
        game.run_frames(200);
    };
    ASSERT_NO_FATAL_FAILURE(give_up());
    const int before = count_objects(game.machine.scene.roots());
    set(app, saved::monster_group, kTooStrong);
    app.gamPha = kPhaseBattleStart;
    ASSERT_NO_FATAL_FAILURE(give_up());
    EXPECT_EQ(count_objects(game.machine.scene.roots()), before);
}

/// A party of the expected level wins or loses, but the battle always ends.
TEST(FairBattles, EndInVictoryOrDefeat) {
    constexpr int kLongest = 60'000;
    std::mt19937 random(static_cast<unsigned>(environment_number("SEED", 2)));
    const int battles = environment_number("BATTLES", 6);
    int won = 0, lost = 0;
    for (int i = 0; i < battles; ++i) {
        const int group = random_group(random);
        SCOPED_TRACE("group " + std::to_string(group));
        Game game;
        GameLib& app = game.app;
        start_in_story(game.machine, app, {.level = level_for_group(group), .monster_group = group},
                       assets_folder() + "/story/quests.txt");
        app.sys->BtlPlyCommandCtrl = choose_by_tactics;
        int frame = 0;
        const auto is_over = [&] {
            return app.gamPha == kPhaseGameOver || (frame > 100 && app.gamPha == kPhaseField);
        };
        for (; frame < kLongest && !is_over(); ++frame) {
            app.sys->ply_speed = app.sys->old_ply_speed = 3;
            if (frame % 12 == 0) game.send_key(rt::Key::enter, frame % 24 == 0);
            game.run_frames();
        }
        ASSERT_TRUE(is_over()) << "phases " << app.gamPha << ", " << app.btl_pha;
        (app.gamPha == kPhaseField ? won : lost) += 1;
        if (app.gamPha != kPhaseField)
            std::printf("the party lost against monster group %d at level %d\n", group,
                        level_for_group(group));
    }
    std::printf("%d battles won, %d lost\n", won, lost);
    EXPECT_GT(won, lost);
}
