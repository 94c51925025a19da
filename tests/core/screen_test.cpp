#include "core/startup.h"

#include <gtest/gtest.h>

#include "support/test_game.h"

namespace seirinki {
namespace {

TEST(VirtualScreen, Keeps640LinesAndGetsWiderWithThePicture) {
    struct Case {
        int width, height, columns, margin;
        bool framed;
    };
    TestGame game;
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

}  // namespace
}  // namespace seirinki
