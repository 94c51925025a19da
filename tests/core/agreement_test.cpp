/*
 * Plays through the title menu to check that a new game first asks for agreement. Refusing leads
 * back to the title and leaves the terms unaccepted, so the next attempt asks again.
 */
#include "core/phases.h"
#include "state/save_layout.h"
#include "support/whole_game.h"

namespace seirinki {
namespace {

TEST(Agreement, IsAskedForBeforePlayingUntilThePlayerAgrees) {
    Game game;
    GameLib& app = game.app;
    game.go_to_title();
    game.run_frames(20);
    game.press(rt::Key::enter);  // completes the title picture
    game.press(rt::Key::enter);  // opens the menu
    set(app, saved::terms_accepted, 0);

    // Expects the title menu to be open, and ends on the agreement page.
    const auto new_game = [&] {
        game.run_frames(20);
        game.press(rt::Key::enter);
        game.run_frames(10);
        ASSERT_EQ(app.gamPha, kPhaseAgreement);
    };
    new_game();
    game.press(rt::Key::escape);
    game.run_frames(10);
    EXPECT_EQ(app.gamPha, kPhaseTitle);
    EXPECT_EQ(get(app, saved::terms_accepted), 0);

    new_game();
    // Moves to the agreeing choice before Enter confirms it.
    game.press(rt::Key::up);
    game.press(rt::Key::enter);
    game.run_frames(10);
    EXPECT_EQ(get(app, saved::terms_accepted), 1);
    EXPECT_NE(app.gamPha, kPhaseTitle);
}

}  // namespace
}  // namespace seirinki
