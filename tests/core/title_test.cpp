/*
 * Plays through situations around the title screen and the save files, and checks what ends up in
 * a slot or in memory. Each test builds a Game, drives it with input and run_frames, and reads the
 * result from app or with read_slot. Where a save must outlive the game, the test owns a
 * TemporaryFolder and gives its path to two Game objects in turn: the inner block destroys the
 * first, so the second starts from what is on disk. Input is followed by frames before a check,
 * because the game needs them to react.
 */
#include <gtest/gtest.h>

#include <array>
#include <fstream>
#include <memory>
#include <utility>

#include "core/phases.h"
#include "core/title_screen.h"
#include "party/new_game_plus.h"
#include "platform/clock.h"
#include "platform/saves.h"
#include "state/cell_size.h"
#include "state/save_layout.h"
#include "support/temporary_folder.h"
#include "support/whole_game.h"

namespace seirinki {
namespace {

TEST(Title, ReportsADamagedSaveAndStaysOpen) {
    const TemporaryFolder storage;
    // The temporary stream closes at the end of this statement, so the text is on disk before the
    // game starts.
    std::ofstream(storage / "savedata102") << "no game";
    Game game({.storage = storage.path()});
    game.go_to_title();
    changeNextPhasePhaTit(game.app, title_choice::automatic_save);
    game.run_frames(30);
    EXPECT_TRUE(game.app.titleDataLoadErr);
    EXPECT_EQ(game.app.gamPha, kPhaseTitle);
}

// Holds the finger down for two frames and then waits ten, so one tap takes 12 frames and the next
// one starts from a released finger.
void tap(Game& game, int x, int y) {
    game.send_touch(0, rt::TouchPhase::began, x, y);
    game.run_frames(2);
    game.send_touch(0, rt::TouchPhase::ended, x, y);
    game.run_frames(10);
}

/// Starts a new game and raises its difficulty by one in the settings.
void begin_hard_game(Game& game) {
    changeNextPhasePhaTit(game.app, title_choice::new_game);
    game.run_frames(60);
    tap(game, 700, 120);
    tap(game, 700, 120);
    tap(game, 568, 553);
    tap(game, 568, 553);
    game.run_frames(400);
}

TEST(Title, SaveIsIdenticalAfterARestart) {
    const auto saved = std::make_unique<std::array<SavedGame, 2>>();
    constexpr int kSlotsUsed[] = {3, kAutoSlot};
    const TemporaryFolder storage;
    {
        Game game({.storage = storage.path()});
        game.go_to_title();
        begin_hard_game(game);
        ASSERT_EQ(game.app.gamPha, kPhaseField);
        EXPECT_EQ(get(game.app, saved::difficulty), 2);
        constexpr int kBackdrop = 3;
        EXPECT_EQ(game.app.sys->shared_data.all_img[kBackdrop], -1)
            << "the title's picture should not stay in memory";
        for (int i = 0; i < 2; ++i) {
            ASSERT_EQ(game_save(game.app, now_get_game_time(game.app), kSlotsUsed[i]), 29'000);
            (*saved)[i] = game.app;
        }
    }
    Game later({.storage = storage.path()});
    later.go_to_title();
    // Loading would otherwise accept today's quests at once.
    set(later.app, saved::option_accept_daily, 0);
    // The second load replaces the state that the first one left, so each slot is compared with
    // its own snapshot.
    for (int i = 0; i < 2; ++i) {
        ASSERT_EQ(game_load(later.app, kSlotsUsed[i]), SlotState::saved);
        EXPECT_GE(get(later.app, saved::play_time_ms), 5'000);
        for (std::size_t k = 0; k < later.app.scr_hensu.size(); ++k)
            EXPECT_EQ(later.app.scr_hensu[k], (*saved)[i].scr_hensu[k])
                << kSlotsUsed[i] << " S" << k;
        EXPECT_EQ(later.app.scr_flg, (*saved)[i].scr_flg) << kSlotsUsed[i];
    }
}

TEST(Title, LeavingDuringTheCreditsCountsAsCleared) {
    // With false, the game is destroyed in the middle of the credits, as when the window closes.
    // With true, it first returns to the title and ends from there.
    for (const bool by_title : {false, true}) {
        SCOPED_TRACE(by_title ? "back to the title" : "the window is closed");
        const TemporaryFolder storage;
        const auto saved = std::make_unique<SavedGame>();
        {
            Game game({.storage = storage.path()});
            game.go_to_village();
            store_clear_data(game.app, 1);
            game.app.gamPha = kPhaseStaffRoll;
            game.run_frames(30);
            if (by_title) {
                game.press(rt::Key::escape);
                game.run_frames(30);
                game.click(678, 345);
                game.run_frames(60);
                ASSERT_EQ(game.app.gamPha, kPhaseTitle);
            }
        }
        Game later({.storage = storage.path()});
        later.go_to_title();
        ASSERT_EQ(read_slot(later.app, kAutoSlot, *saved), SlotState::saved);
        EXPECT_EQ(get(*saved, saved::clear_count), 1);
        EXPECT_EQ(get(later.app, saved::game_cleared), 1);
    }
}

/// What the player did in the menu is saved when the menu closes, even if the party starts walking
/// immediately. Players who enhance or change equipment and then lose a battle don't have to do it
/// again.
TEST(Title, MenuChangesAreSavedEvenIfThePartyWalksAtOnce) {
    Game game;
    GameLib& app = game.app;
    game.go_to_village();
    game.run_frames(150);
    game.press(rt::Key::m);
    game.run_frames(60);
    set(app, saved::gold, 4321);
    const int x = app.gchr_x[app.plyIdx];
    game.press(rt::Key::escape);
    // The key goes down without a release, so it stays held through the 40 frames below.
    game.send_key(rt::Key::right, true);
    game.run_frames(40);
    EXPECT_GT(app.gchr_x[app.plyIdx], x);
    const auto saved = std::make_unique<SavedGame>();
    ASSERT_EQ(read_slot(app, kAutoSlot, *saved), SlotState::saved);
    EXPECT_EQ(get(*saved, saved::gold), 4321);
}

/// While a save is being loaded, its map isn't there yet, but the party's old position still is.
/// This position must not be saved.
TEST(Title, ClosingTheWindowWhileLoadingKeepsTheSavedPosition) {
    const TemporaryFolder storage;
    const auto saved = std::make_unique<SavedGame>();
    int x = 0;
    {
        Game game({.storage = storage.path()});
        game.go_to_village();
        game.run_frames(150);
        ASSERT_TRUE(save_manually(game.app, 0));
        game.press(rt::Key::m);
        game.run_frames(60);
        ASSERT_NE(game.app.mnuFlg, 0);
        std::int16_t& now = game.app.gchr_x[game.app.plyIdx];
        // Moves the party five cells in memory only, while x keeps the position from before. If
        // closing the game saved the position in memory, the check at the end would read x + 5 *
        // kCellSize.
        x = std::exchange(now, static_cast<std::int16_t>(now + 5 * kCellSize));
        // No frame is run after this call: the block ends and destroys the game while the load is
        // still under way.
        ASSERT_EQ(game_load(game.app, 0), SlotState::saved);
    }
    Game later({.storage = storage.path()});
    ASSERT_EQ(read_slot(later.app, kAutoSlot, *saved), SlotState::saved);
    EXPECT_EQ(get(*saved, saved::player_x), x);
}

}  // namespace
}  // namespace seirinki
