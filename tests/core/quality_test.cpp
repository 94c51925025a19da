#include "platform/quality.h"

#include "core/host_work.h"
#include "state/save_map.h"
#include "support/whole_game.h"

namespace seirinki {
namespace {

TEST(Quality, AFullScreenIsDrawnWithFewerLinesWhenSpeedComesFirst) {
    Game game;
    EXPECT_EQ(CHK_GSYS::getLanguage(game.app), 0);
    for (const auto& [option, fullscreen, height] :
         {std::tuple(0, true, 426), std::tuple(0, false, 640), std::tuple(1, true, 640)}) {
        game.machine.set_resolution(1136, 640, fullscreen);
        CHK_GSYS::setQuality(game.app, option);
        ScreenResolutionReset(game.app);
        EXPECT_EQ(game.machine.height(), height);
    }
}

}  // namespace
}  // namespace seirinki
