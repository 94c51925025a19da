#include <gtest/gtest.h>

#include <memory>

#include "battle/flow/battlers.h"
#include "battle/flow/phases.h"
#include "battle/flow/targets.h"
#include "party/roster.h"
#include "party/stats.h"
#include "platform/saves.h"
#include "state/phase.h"
#include "state/save_layout.h"
#include "support/temporary_folder.h"
#include "support/whole_game.h"

using namespace seirinki;

namespace {

/// Runs the game until it reaches a phase. Returns false if that takes more than `max_steps` steps.
/// The results of a battle are confirmed by key presses.
bool run_until_phase(Game& game, int phase, int max_steps) {
    for (int i = 0; i < max_steps && game.app.gamPha != phase; ++i) {
        game.app.btl_result_flg&& i % 10 == 0 ? game.press(rt::Key::enter) : game.run_frames();
    }
    return game.app.gamPha == phase;
}

/// Starts a new game, up to the first steps on the field.
bool start_on_field(Game& game) {
    game.go_to_village();
    game.run_frames(30);
    return game.app.gamPha == kPhaseField;
}

bool start_battle(Game& game, int group) {
    set(game.app, saved::monster_group, group);
    game.app.gamPha = kPhaseBattleStart;
    return run_until_phase(game, kPhaseBattle, 100);
}

/// Clicks on the cell of the first enemy in the target panel.
void tap_first_enemy(Game& game) {
    const int target = BtlEmyFastAreaTargetGet(game.app);
    const int area = game.app.btl_chr_area[target] - kPartyAreas;
    game.click(1093 - 54 * (area / kEnemyColumns), 154 + 54 * (area % kEnemyColumns));
    game.run_frames(5);
}

/// Attacks until the battle is over: commands by key, targets by mouse (the first click may only
/// move the cursor). Returns how often a click chose the target.
int fight(Game& game) {
    const auto choosing = [&] { return game.app.btl_pha == battle_phase::choose_enemy_target; };
    int chosen = 0;
    for (int i = 0; i < 400 && game.app.gamPha != kPhaseField; ++i) {
        if (choosing()) {
            tap_first_enemy(game);
            if (choosing()) tap_first_enemy(game);
            chosen += !choosing();
        }
        game.press(rt::Key::enter);
        game.run_frames(20);
    }
    return chosen;
}

TEST(Battle, ArrowKeysFollowTheCommandOrder) {
    Game game;
    GameLib& app = game.app;
    ASSERT_TRUE(start_on_field(game));
    ASSERT_TRUE(start_battle(game, 0));
    game.run_frames(300);
    for (int line_up = 4; line_up > 0; --line_up) game.press(rt::Key::down);
    game.press(rt::Key::enter);
    EXPECT_EQ(app.btl_chr_area[0], kPartyColumns) << "the member should stand one row further back";
}

TEST(Battle, AutoBattleWinsTheFirstBattle) {
    Game game;
    GameLib& app = game.app;
    ASSERT_TRUE(start_on_field(game));
    ASSERT_TRUE(start_battle(game, 0));  // the enemies around the first town
    app.btl_auto_flg_keep = true;
    ASSERT_TRUE(run_until_phase(game, kPhaseField, 20'000));
    EXPECT_TRUE(app.btlWinFlg);
}

TEST(Battle, IsSavedEvenIfAKeyIsHeld) {
    Game game;
    GameLib& app = game.app;
    ASSERT_TRUE(start_on_field(game));
    game.run_frames(100);
    ASSERT_TRUE(start_battle(game, 0));
    app.btl_auto_flg_keep = true;
    ASSERT_TRUE(run_until_phase(game, kPhaseFieldReturn, 20'000));
    const int x = app.gchr_x[app.plyIdx];
    game.send_key(rt::Key::right, true);
    game.run_frames(40);
    EXPECT_GT(app.gchr_x[app.plyIdx], x)
        << "the party should be able to walk as soon as the map is visible again";
    const auto saved = std::make_unique<SavedGame>();
    ASSERT_EQ(read_slot(app, kAutoSlot, *saved), SlotState::saved);
    EXPECT_EQ(get(*saved, saved::gold), get(app, saved::gold));
}

TEST(Battle, ReturnsToThePositionOnTheField) {
    Game game;
    GameLib& app = game.app;
    ASSERT_TRUE(start_on_field(game));
    for (int slot = 0; slot < 4; ++slot) SetCharaID(app, slot, slot);
    set(app, saved::hp[1], 1);
    const int x = app.gchr_x[app.plyIdx], y = app.gchr_y[app.plyIdx];
    ASSERT_NE(app.sys->location_banner.text, "")
        << "the place's name should be visible right after the arrival";

    ASSERT_TRUE(start_battle(game, 1));
    EXPECT_GT(fight(game), 0);
    ASSERT_EQ(app.gamPha, kPhaseField);
    EXPECT_TRUE(app.btlWinFlg);
    EXPECT_EQ(app.gchr_x[app.plyIdx], x);
    EXPECT_EQ(app.gchr_y[app.plyIdx], y);
    EXPECT_EQ(get(app, saved::hp[1]), chr_para_get(app, 1, StatValue::max_hp));
    EXPECT_EQ(leader_num_get(app), 4);
    game.run_frames(60);
    EXPECT_GT(game.lit_fraction(), 0.2) << "the map should be visible again";
    EXPECT_EQ(app.sys->location_banner.text, "") << "the place's name should have disappeared";
}

/// If the player closes the window after a victory, the experience is saved as if the results had
/// been read to the end. It isn't given a second time when the game is continued.
TEST(Battle, ClosingTheWindowAfterAVictoryKeepsIt) {
    constexpr int kStatue = 300, kTalks = 2;
    const auto cheers = [](GameLib& app) { return app.btl_pha == battle_phase::victory; };
    const auto reads = [](GameLib& app) { return app.btl_result_flg; };
    const auto leaves = [](GameLib& app) { return app.gamPha == kPhaseFieldReturn; };
    const struct {
        const char* when;
        bool (*closes)(GameLib&);
        int group;
    } cases[] = {{"cheers", cheers, 0},
                 {"reads", reads, 0},
                 {"on the way to the field", leaves, 0},
                 {"reads what a statue has called", reads, kStatue}};
    for (const auto& [when, closes, group] : cases) {
        SCOPED_TRACE(when);
        const TemporaryFolder storage;
        const auto saved = std::make_unique<SavedGame>();
        int level = 0;
        {
            Game game({.storage = storage.path()});
            GameLib& app = game.app;
            ASSERT_TRUE(start_on_field(game));
            level = get(app, saved::level_index[0]);
            set(app, saved::feature_request_state, group ? kTalks : 0);
            set(app, saved::chain_group, 0);
            ASSERT_TRUE(start_battle(game, group));
            for (int i = 0; i < 60'000 && !closes(app); ++i) {
                app.btl_auto_flg_keep = true;
                app.btl_result_flg&& i % 10 == 0 ? game.press(rt::Key::enter) : game.run_frames();
            }
            ASSERT_TRUE(closes(app));
        }
        Game later({.storage = storage.path()});
        ASSERT_EQ(read_slot(later.app, kAutoSlot, *saved), SlotState::saved);
        EXPECT_GT(get(*saved, saved::level_index[0]), level);
        EXPECT_EQ(get(*saved, saved::field_menu_locked), 0);
        EXPECT_EQ(get(*saved, saved::feature_request_state), 0);
    }
}

}  // namespace
