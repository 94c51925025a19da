/*
 * Opens system dialogs in the whole game and closes them with injected keys or a tap. The first
 * test compares run counts of the field phase, which must stand still while the dialog is open and
 * rise after it closes. The second starts two games on one storage folder and expects a tap to end
 * the later one.
 */
#include "core/system_dialog.h"

#include "core/host_state.h"
#include "menu/message_box.h"
#include "runtime/image.h"
#include "support/whole_game.h"

namespace seirinki {
namespace {

TEST(SystemDialog, PausesTheGameUntilClosed) {
    Game game;
    GameLib& app = game.app;
    game.go_to_village();
    game.run_frames(120);
    ASSERT_EQ(app.gamPha, kPhaseField);

    app.diaSubStr = "もう一度調べてみよう。";
    dialog(app, "宝箱には鍵がかかっている。");
    const int runs = app.sys->host->phase_run_counts[kPhaseField];
    const auto press = [&] {
        game.machine.inject_event(
            {rt::DeviceEvent::Kind::key, static_cast<int>(rt::Key::enter), true});
        game.run_frames(2);
        game.machine.inject_event(
            {rt::DeviceEvent::Kind::key, static_cast<int>(rt::Key::enter), false});
    };
    press();
    EXPECT_TRUE(app.dialogFlg) << "a press right after the dialog has opened shouldn't close it";
    game.run_frames(20);
    EXPECT_EQ(app.sys->host->phase_run_counts[kPhaseField], runs);
    // Set SHOT to a file name to keep a picture of the open dialog.
    if (const char* file = std::getenv("SHOT")) rt::write_png(file, game.machine.capture());
    press();
    game.run_frames(5);
    EXPECT_FALSE(app.dialogFlg);
    EXPECT_GT(app.sys->host->phase_run_counts[kPhaseField], runs);
}

TEST(SystemDialog, CanBeClosedByTouchBeforeTheTitle) {
    const TemporaryFolder storage;
    const Game open({.storage = storage.path()});
    Game second({.storage = storage.path()});
    second.run_frames(60);
    ASSERT_TRUE(second.app.dialogFlg);
    // A false result from either call passes.
    EXPECT_FALSE(second.click(568, 320) && second.run_frames(30))
        << "a tap should end the second copy of the game, because only one can run";
}

}  // namespace
}  // namespace seirinki
