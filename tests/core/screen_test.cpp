/*
 * Tests how the game's canvas fits windows of different shapes. The first test passes sizes
 * straight to set_screen_size, while the others resize the window of a running game, let some
 * frames pass and then look at screen fields or captured pictures.
 */
#include "core/startup.h"

#include <gtest/gtest.h>

#include "devtools/start_point.h"
#include "support/test_game.h"
#include "support/whole_game.h"

namespace seirinki {
namespace {

TEST(VirtualScreen, Keeps640LinesAndWidensWithTheWindow) {
    struct Case {
        int width, height, columns, margin;
        bool framed;
    };
    TestGame game;
    // Scaled to 640 lines, 1920 by 1080 has 1920 * 640 / 1080 = 1137.8 columns, which becomes 1138
    // with a margin of (1138 - 1136) / 2 = 1. The 853 columns of 800 by 600 are raised to 1136,
    // the 1517 of 2560 by 1080 are cut to 1386, and both get a frame.
    for (const Case& c : {Case{1136, 640, 1136, 0, false}, Case{1920, 1080, 1138, 1, false},
                          Case{800, 600, 1136, 0, true}, Case{1440, 720, 1280, 72, false},
                          Case{2560, 1080, 1386, 125, true}}) {
        SCOPED_TRACE(c.width);
        set_screen_size(game.app, c.width, c.height);
        EXPECT_EQ(game.sys.screen_width, c.columns);
        EXPECT_EQ(game.sys.screen_height, 640);
        EXPECT_EQ(game.sys.screen_ofx, c.margin);
        EXPECT_EQ(game.sys.frame_flg, c.framed);
    }
}

/// After the window has changed its size, the picture is the same as if it had always had that
/// size.
TEST(VirtualScreen, FollowsWindowResizesDuringTheGame) {
    // At 160 lines, a quarter of 640, these widths stand for 1384 and 1136 columns.
    constexpr int kWide = 346, kUsual = 284;
    const StartPoint village{.cell = {{1, 20, 13}}, .quest = 46},
        fight{.level = 10, .monster_group = 21};
    for (const StartPoint& start : {village, fight}) {
        const auto picture = [&](int before, int after) {
            Game game;
            game.machine.set_resolution(before, 160, false);
            start_in_story(game.machine, game.app, start, assets_folder() + "/story/quests.txt");
            game.run_frames(200);
            game.machine.set_resolution(after, 160, false);
            game.run_frames(20);
            // Without a margin in the wide window, equal pictures would prove little.
            EXPECT_EQ(game.app.sys->screen_ofx > 0, after == kWide);
            return game.machine.capture();
        };
        EXPECT_TRUE(picture(kWide, kWide).pixels == picture(kUsual, kWide).pixels);
        EXPECT_TRUE(picture(kUsual, kUsual).pixels == picture(kWide, kUsual).pixels);
    }
}

TEST(VirtualScreen, ResizesOnlyAfterFocusReturns) {
    Game game;
    game.machine.set_resolution(346, 160, false);
    game.run_frames(60);
    game.machine.host.on_focus(false);
    game.machine.set_resolution(284, 160, false);
    game.run_frames(2);
    // The width still belongs to the window of 346 columns.
    EXPECT_GT(game.app.sys->disp_width, kCanvasWidth);
    game.machine.host.on_focus(true);
    game.run_frames(10);
    EXPECT_EQ(game.app.sys->disp_width, kCanvasWidth);
}

TEST(VirtualScreen, FillsTallWindows) {
    constexpr rt::Rgba8 kWhite{255, 255, 255, 255}, kBlack{0, 0, 0, 255};
    Game game;
    game.machine.set_resolution(160, 284, false);
    game.run_frames(60);
    EXPECT_EQ(game.machine.capture().at(0, 0), kWhite);
    game.go_to_village();
    game.run_frames(60);
    // The middle of the top row: black here would mean a bar above the picture.
    EXPECT_NE(game.machine.capture().at(80, 0), kBlack);
}

}  // namespace
}  // namespace seirinki
