#include "platform/quality_and_language.h"

#include <algorithm>

#include "core/host_state.h"
#include "devtools/start_point.h"
#include "state/phase.h"
#include "state/picture_quality.h"
#include "state/save_layout.h"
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

/// Goes to a small room with lamps.
void go_to_workshop(Game& game) {
    start_in_story(game.machine, game.app, {.cell = {{1, 9, 48}}, .quest = 46},
                   baked_files() + "/story/quests.txt");
    for (int i = 0; i < 1200 && game.app.gamPha != kPhaseField; ++i) game.frames();
    game.frames(150);
}

/// In a small room the map is enlarged, and in standard and high quality its lamps shine. They must
/// not darken the menu.
TEST(Quality, LampsDontPutTheMenuInTheShade) {
    Game game;
    go_to_workshop(game);
    game.press(rt::Key::m);
    const auto bright_dots = [&](int quality) {
        set(game.app, saved::option_quality, quality);
        game.frames(90);
        return std::ranges::count_if(game.machine.capture().pixels, [](rt::Rgba8 p) {
            return std::min({p.r, p.g, p.b}) > 200;
        });
    };
    const auto usual = bright_dots(0);
    for (const int quality : {1, 2}) EXPECT_GT(bright_dots(quality), usual * 9 / 10) << quality;
}

TEST(Quality, TheSpeedIsOfferedToWhoWalksAndNotOverAQuestion) {
    Game game;
    go_to_workshop(game);
    set(game.app, saved::option_quality, static_cast<int>(PictureQuality::standard));
    const NoticeQueue& notices = game.app.sys->notices;
    const auto offered = [&] {
        game.machine.host.on_slow();
        return !notices.waiting.empty();
    };
    game.press(rt::Key::escape);
    game.frames(30);
    ASSERT_EQ(game.app.game_end_flg, kQuitDialogOpen);
    EXPECT_FALSE(offered())
        << "the advice to lower the picture quality shouldn't appear while a question is open";
    game.press(rt::Key::escape);
    game.frames(60);
    EXPECT_TRUE(offered());
}

}  // namespace
}  // namespace seirinki
