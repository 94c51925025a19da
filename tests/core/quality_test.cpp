/*
 * Tests the picture quality option in a running game: the resolution it gives, the brightness of a
 * menu over a room with lamps, and when the advice for slow machines may show. The last two tests
 * begin in the same room, which go_to_workshop enters through the story start.
 */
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

TEST(Quality, LowQualityReducesFullscreenResolution) {
    Game game;
    EXPECT_EQ(CHK_GSYS::getLanguage(game.app), 0);
    // Only option 0 in fullscreen lowers the height, from 640 to 426. In a window, or with option
    // 1, it stays 640.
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
                   assets_folder() + "/story/quests.txt");
    // A start that never reaches the field ends this loop after 1200 frames instead of hanging the
    // test.
    for (int i = 0; i < 1200 && game.app.gamPha != kPhaseField; ++i) game.run_frames();
    game.run_frames(150);
}

/// In a small room the map is enlarged, and in standard and high quality its lamps shine. They must
/// not darken the menu.
TEST(Quality, LampsDontDarkenTheMenu) {
    Game game;
    go_to_workshop(game);
    game.press(rt::Key::m);
    const auto count_bright_pixels = [&](int quality) {
        set(game.app, saved::option_quality, quality);
        game.run_frames(90);
        // The darkest channel must be above 200, so strongly coloured pixels don't count as
        // bright.
        return std::ranges::count_if(game.machine.capture().pixels, [](rt::Rgba8 p) {
            return std::min({p.r, p.g, p.b}) > 200;
        });
    };
    // Quality 0 is the reference. With 1000 bright pixels here, the other qualities need more than
    // 900.
    const auto usual = count_bright_pixels(0);
    for (const int quality : {1, 2})
        EXPECT_GT(count_bright_pixels(quality), usual * 9 / 10) << quality;
}

TEST(Quality, SpeedAdviceDoesNotAppearOverAQuestion) {
    Game game;
    go_to_workshop(game);
    set(game.app, saved::option_quality, static_cast<int>(GraphicsQuality::standard));
    const NoticeQueue& notices = game.app.sys->notices;
    const auto is_advice_shown = [&] {
        // Reports slowness as the host would. A waiting notice shows that the game took up the
        // advice.
        game.machine.host.on_slow();
        return !notices.waiting.empty();
    };
    game.press(rt::Key::escape);
    game.run_frames(30);
    ASSERT_EQ(game.app.game_end_flg, kQuitDialogOpen);
    EXPECT_FALSE(is_advice_shown())
        << "the advice to lower the picture quality shouldn't appear while a question is open";
    game.press(rt::Key::escape);
    game.run_frames(60);
    EXPECT_TRUE(is_advice_shown());
}

}  // namespace
}  // namespace seirinki
